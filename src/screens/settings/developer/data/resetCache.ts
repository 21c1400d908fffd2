import { selectedAccountSelector } from '@/core/appState/appStateAtom';
import { listedLedgerWalletsAtom } from '@/core/appState/ledgerWallets';
import { clearWebViewLocalStorage } from '@/core/lifecycle/cardPage';
import { networkAtom } from '@/core/network';
import { hiddenBanners } from '@/core/preferences/hiddenBanners';
import { clientPersister } from '@/core/stores/clientPersister';
import { emptyPersistence } from '@/core/stores/emptyPersistence';
import { rootStore } from '@/core/stores/rootStore';
import { storageQuery } from '@/core/stores/storage';
import { forgetBlocks } from '@/sync/blocks/followBlocks';
import { addressKey } from '@/sync/cache/addressKey';
import { queryClient } from '@/sync/cache/queryClient';
import { clearProvisioningCredentials } from '@/sync/card/credentialSet';
import { deleteNuvelaToken } from '@/sync/card/nuvelaToken';

/** Forgets all that can be read again, and starts the app anew. Open transfers and unsent edits lie elsewhere, and stay. */
export function resetCache(reboot: () => void): void {
  signOutOfCards();
  queryClient.clear();
  clientPersister.removeClient();
  storageQuery.clearAll();
  emptyPersistence();
  forgetBlocks();
  clearWebViewLocalStorage();
  rootStore().set(hiddenBanners, []);
  reboot();
}

/** The selected wallet, and the accounts of hardware wallets. */
function signOutOfCards(): void {
  const { get } = rootStore();
  for (const account of [get(selectedAccountSelector), ...get(listedLedgerWalletsAtom)]) {
    if (account) deleteNuvelaToken(addressKey(account.address, get(networkAtom)));
  }
  void clearProvisioningCredentials();
}
