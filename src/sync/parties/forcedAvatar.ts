import { z } from 'zod';
import { useCurrentAddress } from '@/core/appState/currentAddress';
import { rememberLast } from '@/core/calls/rememberLast';
import { tolerantList } from '@/core/service/schemas';
import { queries } from '../cache/queries';
import { useCachedData } from '../cache/useCachedData';
import { type ContractInfo, isCardContract, useContractInfo } from './contractInfo';
import { productsKind } from './hasNuvelaProducts';
import { type ServiceAddressCheck, useServiceAddressCheck } from './serviceAddress';

/** A known service whose picture stands in place of the avatar drawn from an address. */
export type ForcedAvatarType = 'nuvela' | 'changelly' | 'postcash' | 'cashback' | 'dedust';

export interface ForcedAvatarChoice {
  type: ForcedAvatarType;
  /** Anybody can write a known operation into a message: a verified badge needs better reasons. */
  proven: boolean;
}

interface ForcedAvatarInputs {
  /** In friendly form. */
  address?: string;
  /** Looked up when it is absent. Null: nothing is known. */
  contractInfo?: ContractInfo | null;
  skipOwnNuvelaCheck?: boolean;
  isCashbackOp?: boolean;
}

/** The service behind an address or an operation, if the app knows one. */
export function useForcedAvatarType(inputs: ForcedAvatarInputs): ForcedAvatarChoice | null {
  const { address, contractInfo, skipOwnNuvelaCheck } = inputs;
  const ownAccounts = useOwnNuvelaAccounts();
  const check = useServiceAddressCheck(address);
  const found = useContractInfo(contractInfo === undefined ? address : null);
  return chooseForcedAvatar({
    ...inputs,
    check,
    isOwnAccount: !skipOwnNuvelaCheck && !!address && ownAccounts.has(address),
    kind: (contractInfo ?? found)?.kind,
  });
}

interface Evidence {
  check: ServiceAddressCheck | null;
  isOwnAccount: boolean;
  kind: ContractInfo['kind'];
  isCashbackOp?: boolean;
}

/** The first reason decides. */
export function chooseForcedAvatar(evidence: Evidence): ForcedAvatarChoice | null {
  const { check, isOwnAccount, isCashbackOp, kind } = evidence;
  const proven = (type: ForcedAvatarType) => ({ type, proven: true });

  if (check?.found && check.service) return proven(check.service);
  if (isOwnAccount) return proven('nuvela');
  if (kind === 'dedust-vault') return proven('dedust');
  if (isCardContract(kind)) return proven('nuvela');
  return isCashbackOp ? { type: 'cashback', proven: false } : null;
}

const accountsSchema = z.object({ accounts: tolerantList(z.object({ address: z.string() })) });
const accountAddresses = rememberLast(
  (products: unknown) => new Set(accountsSchema.safeParse(products).data?.accounts.map(({ address }) => address)),
);

/** The current wallet's accounts at the card service in friendly form, as far as they have been read. */
export function useOwnNuvelaAccounts(): ReadonlySet<string> {
  const keys = queries.nuvela(useCurrentAddress().tonAddressString ?? '');
  return accountAddresses(useCachedData(keys.cards(productsKind(useCachedData(keys.status)))));
}
