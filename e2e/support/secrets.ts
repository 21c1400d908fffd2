import { xsalsa20poly1305 } from '@noble/ciphers/salsa.js';
import type { BrowserContext, Page, Request } from '@playwright/test';
import { base58 } from '@scure/base';
import { pbkdf2Sha512 } from '@/platform/pbkdf2.web';
import { fromBase64, toBase64, toHex, utf8 } from '@/ton/bytes';
import { mnemonicToKeyPair, mnemonicToSeed } from '@/ton/keys/mnemonic';
import { everythingStored } from './leftovers';

// What must never lie or travel in the clear, and a search for it that knows nothing of how the app keeps things.

/** Where a text was found in the browser, or which address it was sent to. */
export type Places = [place: string, text: string][];

/** What gives each secret away, by its name. */
export type Secrets = Record<string, readonly RegExp[]>;

const literally = (text: string) => text.replace(/[\\^$.*+?()[\]{}|/]/g, '\\$&');

/** Base64 of bytes that stand behind `shift` others: what their neighbours can't change. */
function base64Within(bytes: Uint8Array, shift: number): string {
  const text = toBase64(Uint8Array.from([...new Uint8Array(shift), ...bytes]));
  const [start, end] = [[0, 2, 3][shift]!, Math.floor(((shift + bytes.length) * 4) / 3)];
  return text.slice(start, end);
}

/** In hex, in Base58 and in each kind of Base64, alone or amid other bytes; as a list of numbers; and as they are. */
export function formsOf(bytes: Uint8Array): RegExp[] {
  const base64 = [0, 1, 2].map((shift) =>
    base64Within(bytes, shift).replaceAll('+', '(?:\\+|-|%2B)').replaceAll('/', '(?:/|_|%2F)'),
  );
  // A Uint8Array that went through JSON has each byte's index before it.
  const list = [...bytes].join('[^0-9]{1,12}(?:[0-9]{1,3}\\\\*"[^0-9]{1,4})?');
  return [
    new RegExp(toHex(bytes), 'i'),
    new RegExp([...base64, base58.encode(bytes)].join('|')),
    new RegExp(`(?<![0-9])${list}(?![0-9])`),
    new RegExp(literally(String.fromCharCode(...bytes))),
  ];
}

/** A text that is no part of a longer word or number, and its bytes. */
export const formsOfText = (text: string): RegExp[] => [
  new RegExp(`(?<![\\w.+/-])${literally(text)}(?![\\w+/=-])`),
  ...formsOf(utf8.encode(text)).slice(0, 3),
];

/** Any four neighbours of a phrase, whatever stands between them, and the bytes of those four. */
export function formsOfPhrase(words: readonly string[]): RegExp[] {
  const runs = words.slice(3).map((_, start) => words.slice(start, start + 4));
  return runs.flatMap((run) => [
    new RegExp(`\\b${run.join('(?:[^a-z]|\\\\n){1,20}')}\\b`),
    ...formsOf(utf8.encode(run.join(' '))).slice(0, 3),
  ]);
}

/** All that the phrase gives, derived anew from the words. */
export async function secretsOfPhrase(words: readonly string[]) {
  const { publicKey, secretKey } = await mnemonicToKeyPair(words, pbkdf2Sha512);
  const utilityKey = await mnemonicToSeed(words, 'Wallet data key', pbkdf2Sha512);
  const secrets: Secrets = {
    phrase: formsOfPhrase(words),
    seed: formsOf(secretKey.subarray(0, 32)),
    // Its second half is the public key, so the whole of it is what Solana calls its key.
    secretKey: formsOf(secretKey),
    utilityKey: formsOf(utilityKey),
  };
  return { publicKey, secrets };
}

/** What lies sealed on the device, opened with the key that the browser holds for it: by store key. */
export async function openSealed(page: Page): Promise<[key: string, json: string][]> {
  const deviceKey = await page.evaluate(async () => {
    const opening = indexedDB.open('deviceKey');
    await new Promise((resolve) => {
      opening.onsuccess = resolve;
    });
    const reading = opening.result.transaction('items').objectStore('items').get('key');
    await new Promise((resolve) => {
      reading.onsuccess = resolve;
    });
    const { key, nonce, sealed } = reading.result;
    opening.result.close();
    return [...new Uint8Array(await crypto.subtle.decrypt({ name: 'AES-GCM', iv: nonce }, key, sealed))];
  });
  const items = await page.evaluate(() => Object.entries(localStorage) as [string, string][]);
  return items.flatMap(([key, text]) => {
    const [, sealed] = /^sealed:(.+)/.exec(text) ?? [];
    if (!sealed) return [];
    const bytes = fromBase64(sealed);
    const box = xsalsa20poly1305(Uint8Array.from(deviceKey), bytes.subarray(0, 24));
    return [[key, utf8.decode(box.decrypt(bytes.subarray(24)))]];
  });
}

/** Everything that leaves the open pages and their frames from now on: requests, and what is written to sockets. */
export function recordTraffic(context: BrowserContext): Places {
  const sent: Places = [];
  context.on('request', (request: Request) => {
    const body = request.postDataBuffer();
    const texts = [request.url(), JSON.stringify(request.headers()), body ? body.toString('latin1') : ''];
    sent.push([request.url().split('?')[0]!, texts.join('\n')]);
  });
  for (const page of context.pages()) {
    page.on('websocket', (socket) =>
      socket.on('framesent', ({ payload }) => {
        sent.push([socket.url(), typeof payload === 'string' ? payload : payload.toString('latin1')]);
      }),
    );
  }
  return sent;
}

/** What the browser keeps of the open page, and of those that it has shown. */
export async function allStorage(page: Page): Promise<Places> {
  const { cookies, origins } = await page.context().storageState();
  const others = origins.filter(({ origin }) => origin !== new URL(page.url()).origin);
  return [
    ...(await everythingStored(page)),
    ...cookies.map(({ domain, name, value }): [string, string] => [`cookie ${domain} ${name}`, value]),
    ...others.map(({ origin, localStorage }): [string, string] => [origin, JSON.stringify(localStorage)]),
  ];
}

/** "seed in https://…: what stands around it", for each secret and place. */
export const findSecrets = (places: Places, secrets: Secrets): string[] =>
  Object.entries(secrets).flatMap(([name, forms]) =>
    places.flatMap(([place, text]) => {
      const all = `${place}\n${text}`;
      const at = forms.map((form) => all.search(form)).find((index) => index >= 0);
      return at === undefined ? [] : [`${name} in ${place}: ${all.slice(Math.max(0, at - 60), at + 20)}`];
    }),
  );

/**
 * Puts a value where a secret could lie, and sends it as one could leave, in another form each time: what looks for secrets
 * has to find them all.
 */
export async function plantControls(
  page: Page,
  control: Uint8Array,
  words: readonly string[],
  { server, socket }: { server: string; socket: string },
): Promise<void> {
  const base64 = toBase64(control);
  const forms = {
    hex: toHex(control).toUpperCase(),
    amidOthers: toBase64(Uint8Array.of(1, 2, ...control, 3)),
    encoded: encodeURIComponent(base64),
    urlSafe: base64.replaceAll('+', '-').replaceAll('/', '_').replace(/=+$/, ''),
    base58: base58.encode(control),
    list: [...control],
    words: words.join('\n'),
    server,
    socket,
  };
  await page.evaluate(async (forms) => {
    const bytes = Uint8Array.from(forms.list);
    localStorage.setItem('quillon/error-logs/control', forms.hex);
    sessionStorage.setItem('control', forms.amidOthers);
    // biome-ignore lint/suspicious/noDocumentCookie: what is looked for is this old way
    document.cookie = `control=${forms.encoded}`;
    await (await caches.open('control')).put('/', new Response(JSON.stringify(forms.list)));
    const opening = indexedDB.open('control');
    opening.onupgradeneeded = () => opening.result.createObjectStore('items').put({ bytes }, 'control');
    await new Promise((resolve) => {
      opening.onsuccess = resolve;
    });
    opening.result.close();

    const send = (path: string, options?: RequestInit) => fetch(forms.server + path, options).catch(() => {});
    await send(`/url?control=${forms.urlSafe}`);
    await send('/header', { headers: { accept: forms.base58 } });
    await send('/body', { method: 'POST', body: JSON.stringify(bytes) });
    const socket = new WebSocket(forms.socket);
    await new Promise((resolve) => {
      socket.onopen = resolve;
    });
    socket.send(bytes);
    socket.send(JSON.stringify(forms.words));
    socket.close();
  }, forms);
}
