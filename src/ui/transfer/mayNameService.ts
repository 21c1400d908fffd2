import { useNetwork } from '@/core/network';
import { type ContractInfo, isCardContract, useContractInfo } from '@/sync/parties/contractInfo';
import { useOwnNuvelaAccounts } from '@/sync/parties/forcedAvatar';
import { useKnownPools } from '@/sync/parties/knownPools';
import type { OperationText } from '@/sync/transfers/resolveOperation';

/** What is known of an address, whatever its messages say. */
interface PartyFacts {
  kind?: ContractInfo['kind'];
  /** An account of the wallet's own at the card service. */
  isOwnAccount: boolean;
  isKnownPool: boolean;
}

const isOfCards = (res: OperationText['res']) => res.startsWith('known.nuvela.');
const ofStaking: ReadonlySet<OperationText['res']> = new Set([
  'known.deposit',
  'known.depositOk',
  'known.withdraw',
  'known.withdrawAll',
  'known.withdrawCompleted',
  'known.withdrawLiquid',
]);

/**
 * Whether an operation may be shown as one of the card service or of a staking pool, by text, picture or view. Anybody can
 * write it into a message: only the other party proves it.
 */
export function mayNameService(res: OperationText['res'], { kind, isOwnAccount, isKnownPool }: PartyFacts): boolean {
  if (isOfCards(res)) return isOwnAccount || isCardContract(kind);
  return isKnownPool || !ofStaking.has(res);
}

/** The operation, unless it names a service that the other party isn't. `address` is in friendly form. */
export function useProvenOp(op: OperationText | undefined, address: string): OperationText | undefined {
  const kind = useContractInfo(op && isOfCards(op.res) ? address : null)?.kind;
  const isOwnAccount = useOwnNuvelaAccounts().has(address);
  const isKnownPool = useKnownPools(useNetwork().isTestnet).has(address);
  return op && mayNameService(op.res, { kind, isOwnAccount, isKnownPool }) ? op : undefined;
}
