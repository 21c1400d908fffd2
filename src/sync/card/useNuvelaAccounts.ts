import { queryOptions, useQuery } from '@tanstack/react-query';
import { getAppState } from '@/core/appState/appState';
import { solanaAddressFromPublicKey } from '@/core/appState/solanaAddress';
import { captureError } from '@/core/log';
import { type Network, useNetwork } from '@/core/network';
import type { Address } from '@/ton/address';
import { addressKey } from '../cache/addressKey';
import { queries } from '../cache/queries';
import { queryClient } from '../cache/queryClient';
import { productsKind } from '../parties/hasNuvelaProducts';
import type { GeneralNuvelaAccount, NuvelaPrepaidCard } from './cardRecords';
import { isOnTon } from './directDeposit';
import { fetchAccountsList, fetchAccountsPublic } from './fetchAccounts';
import { guardRead } from './guardRead';
import { openNuvelaToken } from './nuvelaToken';
import { polled, useOwner } from './polling';
import { updateProvisioningCredentials } from './updateProvisioningCredentials';
import { useNuvelaAccountStatus } from './useNuvelaAccountStatus';

export interface NuvelaAccountsResult {
  /** On Solana and on both TON networks, whichever the app is on. Each balance is a whole number. */
  accounts: readonly GeneralNuvelaAccount[];
  /** The holder's own list, or what anybody may know of the address. */
  type: 'private' | 'public';
  /** Only in a private list. */
  prepaidCards?: readonly NuvelaPrepaidCard[];
}

/** By id. Each is logged once, not at every poll. */
const withOddBalance = new Set<string>();

/** A balance that is no number keeps its last value. */
function usable(
  accounts: readonly GeneralNuvelaAccount[],
  address: string,
  kind: NuvelaAccountsResult['type'],
): GeneralNuvelaAccount[] {
  const last = queryClient.getQueryData<NuvelaAccountsResult>(queries.nuvela(address).cards(kind))?.accounts;
  return accounts
    .filter(({ network }) => isOnTon(network) || network === 'solana')
    .map((account) => {
      if (/^-?\d+$/.test(account.balance)) return account;
      if (!withOddBalance.has(account.id)) {
        captureError(new Error('Invalid balance'), 'useNuvelaAccounts:parseBalance', { accountId: account.id });
      }
      withOddBalance.add(account.id);
      return { ...account, balance: last?.find(({ id }) => id === account.id)?.balance ?? '0' };
    });
}

const place = 'useNuvelaAccounts:queryFn';

async function readPrivateList(address: string, { isTestnet }: Network): Promise<NuvelaAccountsResult> {
  const token = openNuvelaToken(address);
  if (!token) throw new Error('Unauthorized');
  const list = fetchAccountsList(token, isTestnet);
  const { accounts, prepaidCards } = await guardRead(list, { address, token, place, extra: { isTestnet } });
  await updateProvisioningCredentials(address, isTestnet);
  return { accounts: usable(accounts, address, 'private'), type: 'private', prepaidCards };
}

async function readPublicList(address: string, { isTestnet }: Network): Promise<NuvelaAccountsResult> {
  // An account of a hardware wallet isn't among these, and has no Solana side.
  const wallet = getAppState().addresses.find((one) => addressKey(one.address, { isTestnet }) === address);
  const solanaAddress = wallet && solanaAddressFromPublicKey(wallet.publicKey);
  const list = fetchAccountsPublic({ address, solanaAddress, isTestnet });
  const accounts = await guardRead(list, { address, place, extra: { isTestnet } });
  return { accounts: usable(accounts, address, 'public'), type: 'public' };
}

/** `productsKind` of the status says which of the two lists counts. */
export const nuvelaAccountsQuery = (address: string, kind: NuvelaAccountsResult['type'], network: Network) =>
  queryOptions({
    queryKey: queries.nuvela(address).cards(kind),
    queryFn: () => (kind === 'private' ? readPrivateList : readPublicList)(address, network),
    enabled: address !== '',
    ...polled(45_000, 35_000),
  });

/** Undefined until they are known, and without an address. */
export function useNuvelaAccounts(address: Address | string | undefined): NuvelaAccountsResult | undefined {
  const owner = useOwner(address);
  const kind = productsKind(useNuvelaAccountStatus(owner));
  return useQuery(nuvelaAccountsQuery(owner, kind, useNetwork())).data;
}

export const hasAccounts = (result: NuvelaAccountsResult | undefined): boolean =>
  !!result && result.accounts.length + (result.prepaidCards?.length ?? 0) > 0;

export const useHasNuvelaProducts = (address: Address | string | undefined): boolean =>
  hasAccounts(useNuvelaAccounts(address));
