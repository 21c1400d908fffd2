import type { AppState, WalletAccount } from '@/core/appState/appState';
import { appStateAtom } from '@/core/appState/appStateAtom';
import { solanaAddressFromPublicKey } from '@/core/appState/solanaAddress';
import type { Network } from '@/core/network';
import { rootStore } from '@/core/stores/rootStore';
import { type Address, parseAddress } from '@/ton/address';
import { saveAccounts } from './saveAccounts';

export const currentAccounts = (): AppState => rootStore().get(appStateAtom);

/**
 * The wallet that a link's `addresses` means: TON and Solana addresses, separated by commas. That is the selected one if it
 * is named or none is, else the first that is named. Undefined when only strangers are.
 */
export function findNamedWallet(list: string | undefined, { addresses, selected }: AppState) {
  const entries = list?.split(',').filter(Boolean) ?? [];
  const named = new Set(entries.map((entry) => parseAddress(entry)?.toRawString() ?? entry));
  const isNamed = ({ address, publicKey }: WalletAccount) =>
    named.has(address.toRawString()) || named.has(solanaAddressFromPublicKey(publicKey));
  const current = addresses[selected];
  if (!current) return undefined;
  const account = named.size === 0 || isNamed(current) ? current : addresses.find(isNamed);
  return account && { account, isSelected: account === current };
}

/** The same for the hardware wallet in use: over its home no software wallet is, not even the selected one. */
export const meansHardware = (list: string | undefined, owner: Address | null): boolean =>
  !list || list.split(',').some((entry) => owner && parseAddress(entry)?.equals(owner));

/** False when the device no longer has that wallet. */
export function switchWallet({ address }: WalletAccount, { isTestnet }: Network): boolean {
  const { addresses } = currentAccounts();
  const selected = addresses.findIndex((account) => account.address.equals(address));
  if (selected >= 0) rootStore().set(saveAccounts, { addresses, selected }, isTestnet);
  return selected >= 0;
}
