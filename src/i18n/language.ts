import type { Locale } from 'date-fns/locale';
import { enUS } from 'date-fns/locale/en-US';
import { createInstance } from 'i18next';
import { atom, useAtom } from 'jotai';
import { atomWithLazy } from 'jotai/utils';
import { within } from '@/core/calls/within';
import { captureError } from '@/core/log';
import { langKey } from '@/core/stores/emptyPersistence';
import { storagePersistence } from '@/core/stores/storage';
import { deviceLanguage } from '@/platform/locale';
import { en } from './en';
import type { TextTable } from './textTable';

/** How long a start waits for its table, in milliseconds. */
const START_PATIENCE = 3000;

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

/** A language's own name, or the bare code of one that the app doesn't speak. */
export const languageTitle = (code: string): string =>
  Object.hasOwn(languageTitles, code) ? languageTitles[code]! : code;

/** What a language brings: its texts, and the names of its months and days. */
interface LanguagePack {
  texts: TextTable;
  dates: Locale;
}

/** The languages that the app speaks, in the order in which the settings list them. Each is fetched when it is used. */
export const langResources: Readonly<Record<string, LanguagePack | (() => Promise<LanguagePack>)>> = {
  en: { texts: en, dates: enUS },
  ru: () => import('./tables/ru'),
  es: () => import('./tables/es'),
  de: () => import('./tables/de'),
  fr: () => import('./tables/fr'),
  it: () => import('./tables/it'),
  pt: () => import('./tables/pt'),
  uk: () => import('./tables/uk'),
};

export const translations = createInstance();
translations.init({
  // Without this the first texts would be looked up before English is there.
  initAsync: false,
  resources: { en: { translation: en } },
  lng: storagePersistence.getString(langKey) || deviceLanguage(),
  fallbackLng: 'en',
  nsSeparator: false,
  // A line never ends within a number, or "1 234.5" would read as 1 and 234.5.
  interpolation: { escape: (value) => value.replace(/(?<=\d) (?=\d{3}(?!\d))/g, '\u00a0') },
});

/** Code of the language in which texts are looked up. There may be no table for it: then they are English. */
export const currentLanguage = (): string => translations.language;

const dateLocales = new Map<string, Locale>();

/** Names of months and days in the language of the texts. */
export const dateLocale = (): Locale => dateLocales.get(currentLanguage()) ?? enUS;

/** Nothing where there is nothing to fetch. */
function loadTable(code: string): Promise<unknown> | undefined {
  const source = Object.hasOwn(langResources, code) ? langResources[code] : undefined;
  if (typeof source !== 'function') return;
  return source().then(({ texts, dates }) => {
    translations.addResourceBundle(code, 'translation', texts);
    dateLocales.set(code, dates);
  });
}

/**
 * Fetches the table of the language in force, if it has one to fetch; draw nothing until that has ended. When the table
 * fails or is slow, this start is English, and the choice stays stored.
 */
export async function loadStartLanguage(): Promise<void> {
  try {
    const loading = loadTable(currentLanguage())?.then(() => true);
    if (loading && !(await within(START_PATIENCE, loading))) throw new Error('The texts took too long');
  } catch (error) {
    captureError(error, 'language:start');
    translations.changeLanguage('en');
  }
}

const shownLanguage = atomWithLazy(currentLanguage);
let choices = 0;

/**
 * The interface language. Setting it fetches the table, then stores and switches: it answers false when a later choice
 * took its place, and raises when nothing changed because the table or the store failed. Texts on screen change only when
 * they are drawn again.
 */
export const languageState = atom(
  (get) => get(shownLanguage),
  async (_get, set, code: string): Promise<boolean> => {
    const choice = ++choices;
    try {
      await loadTable(code);
    } catch (error) {
      if (choice === choices) throw error;
    }
    if (choice !== choices) return false;
    storagePersistence.set(langKey, code);
    translations.changeLanguage(code);
    set(shownLanguage, code);
    return true;
  },
);

export const useLanguage = () => useAtom(languageState);
