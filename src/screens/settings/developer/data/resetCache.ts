import { clearWebViewLocalStorage } from '@/core/lifecycle/cardPage';
import { hiddenBanners } from '@/core/preferences/hiddenBanners';
import { clientPersister } from '@/core/stores/clientPersister';
import { rootStore } from '@/core/stores/rootStore';
import { storagePersistence, storageQuery } from '@/core/stores/storage';
import { forgetBlocks } from '@/sync/blocks/followBlocks';
import { queryClient } from '@/sync/cache/queryClient';

/** Forgets all that can be read again, and starts the app anew. Open transfers and unsent edits lie elsewhere, and stay. */
export function resetCache(reboot: () => void): void {
  queryClient.clear();
  clientPersister.removeClient();
  for (const store of [storageQuery, storagePersistence]) store.clearAll();
  forgetBlocks();
  clearWebViewLocalStorage();
  rootStore().set(hiddenBanners, []);
  reboot();
}
