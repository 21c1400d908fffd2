import { openDeviceStore } from '../keyValueStore';
import { isAndroid } from '../os';
import type { PageScript } from './types';

const store = openDeviceStore('sites');
const KEY = 'formerOwners';
const countFormerOwners = () => store.getNumber(KEY) ?? 0;

/** Has each site forget the phone's owner when it is next opened. Android lets only its own page do that. */
export function forgetSites(): void {
  if (isAndroid) store.set(KEY, countFormerOwners() + 1);
}

/**
 * Runs before all else in a page, and empties its site's storage once for each `forgetSites`. A cookie says that it has: sites
 * empty their storage themselves, when somebody signs out.
 */
export function forgettingScripts(): PageScript[] {
  const count = countFormerOwners();
  const mark = `quillon-former-owners=${count}`;
  const text = `try {
  const isMarked = () => document.cookie.split('; ').includes('${mark}');
  const isEmptied = isMarked();
  document.cookie = '${mark}; path=/; max-age=34560000';
  if (isEmptied || !isMarked()) return;
  localStorage.clear();
  indexedDB.databases().then((all) => all.forEach(({ name }) => indexedDB.deleteDatabase(name)));
} catch (error) {}`;
  return count > 0 ? [{ text }] : [];
}
