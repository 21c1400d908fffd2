import { gzipSync, unzipSync } from 'node:zlib';
import { xsalsa20poly1305 } from '@noble/ciphers/salsa.js';
import type { BrowserContext, Page, Request } from '@playwright/test';
import { base58 } from '@scure/base';
import { passcodeEncKey, passcodeSaltKey, storageRefKey } from '@/core/secrets/applicationKeyNames';
import { pbkdf2Sha512 } from '@/platform/pbkdf2.web';
import { fromBase64, toBase64, toHex, utf8 } from '@/ton/bytes';
import { mnemonicToKeyPair, mnemonicToSeed } from '@/ton/keys/mnemonic';
import { stored } from './device';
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

/** A text that is no part of a longer word or number, also as a list of its characters, and its bytes. */
export const formsOfText = (text: string): RegExp[] => [
  new RegExp(`(?<![\\w.+/-])${literally(text)}(?![\\w+/=-])`),
  new RegExp(`(?<!\\w)${[...text].map(literally).join('\\W{1,4}')}(?!\\w)`),
  ...formsOf(utf8.encode(text)).slice(0, 3),
];

/** Any four words of a phrase in a row, in whatever order and with whatever between them, and the bytes of four neighbours. */
export function formsOfPhrase(words: readonly string[]): RegExp[] {
  const any = `(?:${words.join('|')})`;
  const runs = words.slice(3).map((_, start) => words.slice(start, start + 4));
  return [
    new RegExp(`\\b${any}(?:(?:[^a-z]|\\\\n){1,20}${any}){3}\\b`, 'i'),
    ...runs.flatMap((run) => formsOf(utf8.encode(run.join(' '))).slice(0, 3)),
  ];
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

/** Opens a NaCl secret box with its nonce before it. */
const unseal = (key: Uint8Array, sealed: Uint8Array) =>
  xsalsa20poly1305(key, sealed.subarray(0, 24)).decrypt(sealed.subarray(24));

/** What the PIN code opens: the key of every phrase on the device. */
export async function keysOfPasscode(page: Page, passcode: string): Promise<Secrets> {
  const [salt, ref] = [await stored(page, passcodeSaltKey), await stored(page, storageRefKey)];
  const passcodeKey = await pbkdf2Sha512(utf8.encode(passcode), utf8.encode(salt!), 100_000, 32);
  const wrapped = fromBase64((await stored(page, passcodeEncKey + ref))!);
  return { passcodeKey: formsOf(passcodeKey), applicationKey: formsOf(unseal(passcodeKey, wrapped)) };
}

/** The key that the browser holds for this device, and what lies sealed with it, opened: by store key. */
export async function openSealed(page: Page): Promise<{ deviceKey: Uint8Array; texts: [key: string, json: string][] }> {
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
  const key = Uint8Array.from(deviceKey);
  const items = await page.evaluate(() => Object.entries(localStorage) as [string, string][]);
  const texts = items.flatMap(([name, text]): [string, string][] => {
    const [, sealed] = /^sealed:(.+)/.exec(text) ?? [];
    return sealed ? [[name, utf8.decode(unseal(key, fromBase64(sealed)))]] : [];
  });
  return { deviceKey: key, texts };
}

/** Everything that leaves the open pages and their frames from now on: requests, and what is written to sockets and the log. */
export function recordTraffic(context: BrowserContext): Places {
  const sent: Places = [];
  context.on('request', (request: Request) => {
    const body = request.postDataBuffer();
    const texts = [request.url(), JSON.stringify(request.headers()), body ? body.toString('latin1') : ''];
    sent.push([request.url().split('?')[0]!, texts.join('\n')]);
  });
  context.on('console', (message) => sent.push(['the console', message.text()]));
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

/** A text without percent signs, and all that it holds as hex, as Base64 or as a list of bytes. */
function unwrap(text: string): string {
  const plain = text.replace(/%([\da-f]{2})/gi, (_, code) => String.fromCharCode(Number.parseInt(code, 16)));
  const all = (pattern: RegExp, decode: (run: string) => Buffer) => (plain.match(pattern) ?? []).map(decode);
  const held = [
    ...all(/(?:[\da-f]{2}){8,}/gi, (run) => Buffer.from(run, 'hex')),
    ...all(/[\w+/-]{12,}/g, (run) => Buffer.from(run, 'base64')),
    ...all(/\d{1,3}(?:,\s?\d{1,3}){7,}/g, (run) => Buffer.from(run.split(',').map(Number))),
  ];
  return [plain, ...held.map((bytes) => inflate(bytes).toString('latin1'))].join('\n');
}

function inflate(bytes: Buffer): Buffer {
  const isCompressed = bytes[0] === 0x78 || (bytes[0] === 0x1f && bytes[1] === 0x8b);
  try {
    return isCompressed ? unzipSync(bytes) : bytes;
  } catch {
    return bytes;
  }
}

/** "seed in https://…: what stands around it", for each secret and place. It may be wrapped twice. */
export function findSecrets(places: Places, secrets: Secrets): string[] {
  const opened = places.map(([place, text]) => {
    const plain = `${place}\n${text}`;
    return { place, text: `${plain}\n${unwrap(unwrap(plain))}` };
  });
  return Object.entries(secrets).flatMap(([name, forms]) =>
    opened.flatMap(({ place, text }) => {
      const at = forms.map((form) => text.search(form)).find((index) => index >= 0);
      return at === undefined ? [] : [`${name} in ${place}: ${text.slice(Math.max(0, at - 60), at + 20)}`];
    }),
  );
}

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
    packed: [...gzipSync(control)],
    words: words.join('\n'),
    listedWords: toBase64(utf8.encode(JSON.stringify(words.toReversed()))),
    server,
    socket,
  };
  await page.evaluate(async (forms) => {
    const [bytes, packed] = [Uint8Array.from(forms.list), Uint8Array.from(forms.packed)];
    localStorage.setItem('quillon/error-logs/control', forms.hex);
    sessionStorage.setItem('control', forms.amidOthers);
    // biome-ignore lint/suspicious/noDocumentCookie: what is looked for is this old way
    document.cookie = `control=${forms.encoded}`;
    await (await caches.open('control')).put('/', new Response(JSON.stringify(forms.list)));
    const opening = indexedDB.open('control');
    opening.onupgradeneeded = () => opening.result.createObjectStore('items').put({ packed }, 'control');
    await new Promise((resolve) => {
      opening.onsuccess = resolve;
    });
    opening.result.close();

    const send = (path: string, options?: RequestInit) => fetch(forms.server + path, options).catch(() => {});
    await send(`/url?control=${forms.urlSafe}`);
    await send('/header', { headers: { accept: forms.base58 } });
    await send('/body', { method: 'POST', body: JSON.stringify(bytes) });
    await send('/words', { method: 'POST', body: forms.listedWords });
    const socket = new WebSocket(forms.socket);
    await new Promise((resolve) => {
      socket.onopen = resolve;
    });
    socket.send(bytes);
    socket.send(JSON.stringify(forms.words));
    socket.close();
  }, forms);
}
