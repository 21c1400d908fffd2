import { z } from 'zod';
import { settings } from '../settings';
import { persistedAtom } from '../stores/persistedAtom';
import { rootStore } from '../stores/rootStore';
import { sharedStoragePersistence } from '../stores/storage';

/** The origins of the card service whose local storage is still another wallet's. Only a loaded page can clear it. */
export const originsToClearAtom = persistedAtom(sharedStoragePersistence, 'cardPagesToClear', z.array(z.string()), []);

/** Has the card service's web app forget what it stored, on both networks, before it is shown again. */
export const clearWebViewLocalStorage = (): void =>
  rootStore().set(originsToClearAtom, [settings.NUVELA_URL, settings.NUVELA_STAGE_URL]);
