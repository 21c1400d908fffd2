import { createInstance } from 'i18next';
import { atom, useAtom } from 'jotai';
import { atomWithLazy } from 'jotai/utils';
import { storagePersistence } from '@/core/stores/storage';
import { deviceLanguage } from '@/platform/locale';
import { en } from './en';

type Table<Node> = { readonly [Name in keyof Node]: Node[Name] extends string ? string : Table<Node[Name]> };
/** The shape of every language's table. Write a table as one literal, or keys that English lacks go unnoticed. */
export type TextTable = Table<typeof en>;

/** Key of the chosen language in the "persistence" store. */
export const langKey = 'languageState';

/** Each language's own name. */
export const languageTitles: Readonly<Record<string, string>> = {
  en: 'English',
  ru: 'Русский',
  es: 'Español',
  de: 'Deutsch',
  fr: 'Français',
  it: 'Italiano',
  pt: 'Português',
  uk: 'Українська',
};

/** The languages that the app speaks, in the order in which the settings list them. */
export const langResources: Readonly<Record<string, { translation: TextTable }>> = {
  en: { translation: en },
};

export const translations = createInstance();
translations.init({
  // Without this the first texts would be looked up before the tables are there.
  initAsync: false,
  resources: langResources,
  lng: storagePersistence.getString(langKey) || deviceLanguage(),
  fallbackLng: 'en',
  nsSeparator: false,
  interpolation: { escapeValue: false },
});

/** Code of the language in which texts are looked up. There may be no table for it: then they are English. */
export const currentLanguage = (): string => translations.language;

const shownLanguage = atomWithLazy(currentLanguage);

/** The interface language. Texts on screen change only when they are drawn again. */
export const languageState = atom(
  (get) => get(shownLanguage),
  (_get, set, code: string) => {
    storagePersistence.set(langKey, code);
    translations.changeLanguage(code);
    set(shownLanguage, code);
  },
);

export const useLanguage = () => useAtom(languageState);
