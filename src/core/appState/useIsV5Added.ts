/*
 * Derives the V5R1 address of the selected account's key for the given network and looks for it
 * among all accounts, so a selected V5R1 wallet finds itself.
 */
import { contractFromPublicKey } from '@/ton/wallets/contractFromPublicKey';
import { WalletVersions } from '@/ton/wallets/versions';
import { useNetwork } from '../network';
import type { AppState } from './appState';
import { useAppState } from './appStateAtom';

/** Whether the V5R1 wallet of the selected account's key is among the device's wallets. */
export function isV5Added({ addresses, selected }: AppState, isTestnet: boolean): boolean {
  const account = addresses[selected];
  // With no accounts `selected` is -1, which finds nothing.
  if (!account) return false;
  const { address } = contractFromPublicKey(account.publicKey, WalletVersions.v5R1, isTestnet);
  return addresses.some((other) => other.address.equals(address));
}

export const useIsV5Added = (): boolean => isV5Added(useAppState(), useNetwork().isTestnet);
