import { iso31661Alpha2ToAlpha3 } from 'iso-3166/1-a2-to-1-a3.js';
import { useAtomValue } from 'jotai';
import { afterNextFrame } from '@/platform/afterNextFrame';
import { deviceRegion } from '@/platform/locale';
import { askStoreFront } from '@/platform/storeFront';
import { errorText, warn } from './log';
import { persistedAtom } from './stores/persistedAtom';
import { rootStore } from './stores/rootStore';
import { sharedStoragePersistence } from './stores/storage';

export interface CountryCodes {
  /** Of the device's locale, in two letters. */
  countryCode: string | undefined;
  /** Of the app store account, in three. */
  storeFrontCode: string | undefined;
}

/** The store's last answer. The next one comes only after the first drawing. */
const storeFrontAtom = persistedAtom(sharedStoragePersistence, 'storeFront', 'text');

export const getStoreFront = (): string | undefined => rootStore().get(storeFrontAtom) ?? undefined;

/** For code outside views. A view would keep its first result. */
export const getCountryCodes = (): CountryCodes => ({ countryCode: deviceRegion(), storeFrontCode: getStoreFront() });

export const useCountryCodes = (): CountryCodes => ({
  countryCode: deviceRegion(),
  storeFrontCode: useAtomValue(storeFrontAtom) ?? undefined,
});

/** Undefined for what is no country's code. */
export function inThreeLetters(code: string): string | undefined {
  if (/^[A-Z]{2}$/.test(code)) return iso31661Alpha2ToAlpha3[code];
  return /^[A-Z]{3}$/.test(code) ? code : undefined;
}

/** Asks the store. Where it can't be reached, its last answer stays. */
export async function refreshStoreFront(): Promise<void> {
  try {
    await afterNextFrame();
    const code = inThreeLetters((await askStoreFront()).toUpperCase());
    if (code !== getStoreFront()) rootStore().set(storeFrontAtom, code ?? null);
  } catch (error) {
    warn(`The store front is not known: ${errorText(error)}`);
  }
}
