import { storagePersistence } from './storage';
import { storeIfRoom } from './storeIfRoom';

/** Key of the chosen language in the "persistence" store. */
export const langKey = 'languageState';

/** Empties that store but for the language: the texts in memory are in it, and would change only with the next start. */
export function emptyPersistence(): void {
  const language = storagePersistence.getString(langKey);
  storagePersistence.clearAll();
  if (language) storeIfRoom(storagePersistence, langKey, language);
}
