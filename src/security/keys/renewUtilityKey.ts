import { getAppState, setAppState, type WalletAccount } from '@/core/appState/appState';
import { appStateAtom } from '@/core/appState/appStateAtom';
import { getIsTestnet } from '@/core/network';
import { deriveUtilityKey, LostUtilityKeyError, openUtilityKey } from '@/core/secrets/utilityKey';
import { rootStore } from '@/core/stores/rootStore';
import { syncedValues } from '@/sync/shared/useCloudValue';
import { equalBytes } from '@/ton/bytes';
import type { WalletKeys } from './walletKeys';

/**
 * A phone that was set up from another one's backup has the wallets, but not the key that sealed their utility keys. The
 * first time that a wallet is opened there, it gets its own anew.
 */
export async function renewUtilityKey({ keyPair, mnemonics }: WalletKeys): Promise<void> {
  const isOfKey = ({ publicKey }: WalletAccount) => equalBytes(publicKey, keyPair.publicKey);
  if (!getAppState().addresses.some((account) => isOfKey(account) && isLost(account))) return;

  const utilityKey = await deriveUtilityKey(mnemonics);
  const { addresses, selected } = getAppState();
  const renewed = addresses.map((account) => (isOfKey(account) ? { ...account, utilityKey } : account));
  setAppState({ addresses: renewed, selected }, getIsTestnet());
  rootStore().set(appStateAtom, getAppState());
  syncedValues.sendWaitingEdits(getAppState().addresses);
}

function isLost({ utilityKey }: WalletAccount): boolean {
  try {
    openUtilityKey(utilityKey);
    return false;
  } catch (error) {
    return error instanceof LostUtilityKeyError;
  }
}
