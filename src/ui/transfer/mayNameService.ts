import { useQuery } from '@tanstack/react-query';
import { useNetwork } from '@/core/network';
import { contractInfoQuery } from '@/sync/parties/contractInfo';
import { useKnownPools } from '@/sync/parties/knownPools';
import { useOwnNuvelaAccounts } from '@/sync/parties/ownNuvelaAccounts';
import type { OperationText } from '@/sync/transfers/resolveOperation';

/** What is seen of a transfer, whatever its message says. */
interface ShownTransfer {
  isOutgoing: boolean;
  /** It shows tokens, not coins alone. */
  hasTokens: boolean;
}

/** What is known of whoever stands at its other end. */
interface PartyFacts {
  /** An account at the card service that belongs to a wallet of this app. */
  isOwnAccount: boolean;
  isKnownPool: boolean;
  /** Known to be no person's wallet. */
  isContract: boolean;
}

type Operation = OperationText['res'];

const isOfCards = (res: Operation) => res.startsWith('known.nuvela.');
const ofStaking: ReadonlySet<Operation> = new Set([
  'known.deposit',
  'known.depositOk',
  'known.withdraw',
  'known.withdrawAll',
  'known.withdrawCompleted',
  'known.withdrawLiquid',
]);
const ofTokens: ReadonlySet<Operation> = new Set([
  'known.burn',
  'known.tokenSent',
  'known.tokenReceived',
  'tx.tokenTransfer',
  'common.airdrop',
]);
/** Contracts tell these to a wallet. As an order they mean nothing, and whoever gets it keeps the money. */
const answers: ReadonlySet<Operation> = new Set([
  'known.depositOk',
  'known.withdrawCompleted',
  'known.cashback',
  'known.tokenReceived',
  'common.airdrop',
]);

/**
 * Whether a transfer may be shown as this operation, by text, picture or view. Anybody can write any into a message: only
 * what moved, and the other party, prove it.
 */
export function mayNameService(
  res: Operation,
  { isOutgoing, hasTokens, isOwnAccount, isKnownPool, isContract }: ShownTransfer & PartyFacts,
): boolean {
  if (isOutgoing && answers.has(res)) return false;
  if (ofTokens.has(res)) return hasTokens;
  if (ofStaking.has(res)) return isKnownPool;
  if (isOfCards(res)) return isOwnAccount;
  return res !== 'known.cashback' || isContract;
}

/** The operation, unless it isn't proven. `address` is the other party's, in friendly form. */
export function useProvenOp(
  op: OperationText | undefined,
  address: string,
  shown: ShownTransfer,
): OperationText | undefined {
  const network = useNetwork();
  const isOwnAccount = useOwnNuvelaAccounts().has(address);
  const isKnownPool = useKnownPools(network.isTestnet).has(address);
  const { data: contract } = useQuery(contractInfoQuery(op?.res === 'known.cashback' ? address : '', network));
  const isContract = contract !== undefined && contract?.kind !== 'wallet';
  return op && mayNameService(op.res, { ...shown, isOwnAccount, isKnownPool, isContract }) ? op : undefined;
}
