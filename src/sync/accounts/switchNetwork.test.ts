/*
 * Runs the switch on the app's own root store and storage, then looks at the network and at the
 * keys that are left.
 */
import { expect, test } from 'vitest';
import { getIsTestnet } from '@/core/network';
import { langKey } from '@/core/stores/emptyPersistence';
import { rootStore } from '@/core/stores/rootStore';
import { storage, storagePersistence } from '@/core/stores/storage';
import { switchNetwork } from './switchNetwork';

test("another network empties what was the last one's, and the next start speaks the same language", () => {
  storagePersistence.set(langKey, 'de');
  storagePersistence.set('hiddenCards', '[]');
  rootStore().set(switchNetwork, true);
  expect(getIsTestnet()).toBe(true);
  expect(storagePersistence.keys()).toEqual([langKey]);
  // The language key outlives the switch, so the test removes it itself.
  storage.clearAll();
});
