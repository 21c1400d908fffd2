import type { Page } from '@playwright/test';
import { solanaAddressFromPublicKey } from '@/core/appState/solanaAddress';
import type { Address } from '@/ton/address';
import { fromBase64, toBase64, toHex } from '@/ton/bytes';
import { contractFromPublicKey } from '@/ton/wallets/contractFromPublicKey';
import { stored } from './device';

// The search knows nothing of the app's keys or clean-ups: it reads everything that the browser keeps.

/** Texts that give a wallet away, by what they are. */
export type Traces = Record<string, readonly string[]>;

export function addressForms(address: Address): string[] {
  const both = [true, false];
  const friendly = both.flatMap((bounceable) =>
    both.flatMap((testOnly) => both.map((urlSafe) => address.toString({ bounceable, testOnly, urlSafe }))),
  );
  return [...friendly, ...byteForms(address.hash)];
}

const byteForms = (bytes: Uint8Array) => [toBase64(bytes), toHex(bytes), toHex(bytes).toUpperCase(), bytes.join()];

/** Of the account at this place in the device's list. Those of its key stay while another account has it. */
export async function tracesOf(page: Page, index: number): Promise<{ ofAccount: Traces; ofKey: Traces }> {
  const account = JSON.parse((await stored(page, 'app_state'))!).addresses[index];
  const publicKey = fromBase64(account.publicKey);
  const on = (isTestnet: boolean) => addressForms(contractFromPublicKey(publicKey, account.version, isTestnet).address);
  return {
    ofAccount: { mainnet: on(false), testnet: on(true), sealedPhrase: byteForms(fromBase64(account.secretKeyEnc)) },
    ofKey: {
      solana: [solanaAddressFromPublicKey(publicKey)],
      publicKey: byteForms(publicKey),
      utilityKey: byteForms(fromBase64(account.utilityKey)),
    },
  };
}

/** Every item of each storage that a page has, but for its cookies: where it lies, and its value as text. */
export const everythingStored = (page: Page): Promise<[place: string, text: string][]> =>
  page.evaluate(async () => {
    const answer = <Value>(request: IDBRequest<Value>) =>
      new Promise<Value>((resolve, reject) => {
        request.onsuccess = () => resolve(request.result);
        request.onerror = () => reject(request.error);
      });
    // JSON has neither bytes nor maps.
    const inFull = (_: string, value: unknown) => {
      if (value instanceof ArrayBuffer) return [...new Uint8Array(value)];
      if (ArrayBuffer.isView(value)) return [...new Uint8Array(value.buffer, value.byteOffset, value.byteLength)];
      return value instanceof Map || value instanceof Set ? [...value] : value;
    };

    const items = [localStorage, sessionStorage].flatMap((store): [string, string][] => Object.entries(store));
    for (const name of await caches.keys()) {
      const cache = await caches.open(name);
      for (const request of await cache.keys())
        items.push([`${name}/${request.url}`, (await (await cache.match(request))?.text()) ?? '']);
    }
    for (const { name } of await indexedDB.databases()) {
      const database = await answer(indexedDB.open(name!));
      for (const tableName of Array.from(database.objectStoreNames)) {
        const table = database.transaction(tableName).objectStore(tableName);
        const [keys, values] = await Promise.all([answer(table.getAllKeys()), answer(table.getAll())]);
        for (const [index, value] of values.entries()) {
          const text = typeof value === 'string' ? value : `${JSON.stringify(value, inFull)}`;
          items.push([`${name}/${tableName}/${keys[index]}`, text]);
        }
      }
      database.close();
    }
    return items;
  });

/** What is found where, with some of what stands before it: "solana in quillon/query/…". */
export async function search(page: Page, traces: Traces): Promise<string[]> {
  const items = await everythingStored(page);
  return Object.entries(traces).flatMap(([what, forms]) =>
    items.flatMap(([place, value]) => {
      const text = `${place} ${value}`;
      const at = forms.map((form) => text.indexOf(form)).find((index) => index >= 0);
      return at === undefined ? [] : `${what} in ${place}: ${text.slice(Math.max(0, at - 80), at + 10)}`;
    }),
  );
}
