import { sha256 } from '@noble/hashes/sha2.js';
import type { WalletAccount } from '@/core/appState/appState';
import type { Network } from '@/core/network';
import { toBase64, toUrlSafe, utf8 } from '@/ton/bytes';
import { noteUnsent, syncedValueOf, syncedValues, useCloudValue } from '../shared/useCloudValue';

/** A web app that the user has opened or connected. */
export interface Extension {
  url: string;
  title: string | null;
  image: string | null;
  /** When it was added, in Unix seconds. */
  date: number;
}

interface Extensions {
  /** By `extensionKey`. */
  installed: Record<string, Extension>;
}

/** Files a web app under 43 characters, the same for every spelling of its address. */
export const extensionKey = (url: string): string => toUrlSafe(toBase64(sha256(utf8.encode(url.toLowerCase().trim()))));

const NAME = 'wallet.extensions.v3';

function initialise(document: Extensions): void {
  document.installed = {};
}

export const useExtensions = () => useCloudValue(NAME, initialise);

/** Adds a web app that a wallet hasn't installed yet. Nothing waits for the service to know. */
export function addExtension(
  account: WalletAccount,
  network: Network,
  url: string,
  title?: string | null,
  image?: string | null,
): void {
  const value = syncedValueOf(account, network, NAME, initialise);
  const key = extensionKey(url);
  if (Object.hasOwn(syncedValues.documentOf(value).getDoc().installed, key)) return;
  const date = Math.floor(Date.now() / 1000);
  syncedValues
    .update(value, (document) => {
      document.installed[key] = { url, title: title || null, image: image || null, date };
    })
    .catch(noteUnsent);
}

export function useRemoveExtension() {
  const [{ installed }, update] = useExtensions();
  return (url: string): void => {
    const key = extensionKey(url);
    if (!Object.hasOwn(installed, key)) return;
    update((document) => {
      delete document.installed[key];
    }).catch(noteUnsent);
  };
}
