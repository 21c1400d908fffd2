import { z } from 'zod';
import { settings } from '../settings';
import { persistedAtom } from '../stores/persistedAtom';
import { rootStore } from '../stores/rootStore';
import { sharedStoragePersistence } from '../stores/storage';

/**
 * The origins of the card service whose local storage may be another wallet's. Only a loaded page can clear it. Without
 * a record it is both, so the wish takes no room: a full device keeps it too.
 */
export const originsToClearAtom = persistedAtom(sharedStoragePersistence, 'cardPagesToClear', z.array(z.string()), [
  settings.NUVELA_URL,
  settings.NUVELA_STAGE_URL,
]);

/** Has the card service's web app forget what it stored, on both networks, before it is shown again. */
export const clearWebViewLocalStorage = (): void => rootStore().set(originsToClearAtom, null);
