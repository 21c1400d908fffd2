import { wordlist } from '@scure/bip39/wordlists/english.js';

const phraseWords = new Set(wordlist);
const PHRASE = '[seed_phrase_removed]';
const BYTES = '[uint8array_object]';
const HEX = '[hex_string_data]';
const BASE64 = '[base64_string_data]';
const LONGEST = 4000;

/**
 * Masks secrets and long opaque data in a text, and then cuts it: the other way round, half a secret would pass.
 *
 * A pattern for a run looks behind itself. Else it is tried from every character of a long one, which takes seconds.
 */
export function sanitizeErrorData<Text extends string | undefined>(text: Text): Text {
  if (!text) return text;
  const masked = maskPhrases(text)
    .replace(/(https?:\/\/[^\s?#]*)(\?[^\s#]*)?/gi, maskUrl)
    .replace(/(?<![\w-])[\w-]{8,}\.[\w-]{8,}\.[\w-]{32,}/g, '[session_token]')
    .replace(/0x[0-9a-fA-F]{20,}/g, HEX)
    .replace(/[0-9a-fA-F]{2}(?:[: -][0-9a-fA-F]{2}){9,}/g, HEX)
    .replace(/(?<![A-Za-z0-9])[0-9a-fA-F]{40,}(?![A-Za-z0-9])/g, HEX)
    .replace(/[\w-]{40,}={0,2}/g, (run) => (isBase64Url(run) ? BASE64 : run))
    .replace(/(?<![A-Za-z0-9+/])[A-Za-z0-9+/]{32,}={0,2}(?![A-Za-z0-9+/=])/g, BASE64)
    .replace(/\b[1-9A-HJ-NP-Za-km-z]{32,}\b/g, '[base58_string_data]')
    .replace(/\d{1,3}(?:,\s*\d{1,3}){19,}/g, BYTES)
    // A Uint8Array as JSON, also inside a JSON text.
    .replace(/(?:\\{0,3}"\d{1,6}\\{0,3}":\s*\d{1,3}\b,?\s*){20,}/g, BYTES);
  return (masked.length > LONGEST ? `${masked.slice(0, LONGEST)}…` : masked) as Text;
}

/** Masks every text inside a value; a whole list or record goes when it spells a recovery phrase or bytes. */
export function sanitizeErrorValue(value: unknown, parents: readonly unknown[] = []): unknown {
  if (typeof value === 'string') return sanitizeErrorData(value);
  if (typeof value !== 'object' || value === null) return value;
  if (parents.includes(value)) return '[circular]';
  if (ArrayBuffer.isView(value) || value instanceof ArrayBuffer || isByteList(Object.values(value))) return BYTES;

  const mask = (member: unknown) => sanitizeErrorValue(member, [...parents, value]);
  const masked = Array.isArray(value)
    ? value.map(mask)
    : Object.fromEntries(membersOf(value).map(([key, member]) => [sanitizeErrorData(key), mask(member)]));
  const words = textsIn(masked).join(' ');
  return maskPhrases(words) === words ? masked : PHRASE;
}

/** An error doesn't list what it says. */
function membersOf(value: object): [string, unknown][] {
  if (!(value instanceof Error)) return Object.entries(value);
  const { name, message, stack, cause } = value;
  return Object.entries({ ...value, name, message, stack, cause });
}

function textsIn(value: unknown): string[] {
  if (typeof value === 'string') return [value];
  return typeof value === 'object' && value !== null ? Object.values(value).flatMap(textsIn) : [];
}

const maskUrl = (_url: string, path: string, query = '') =>
  path.replace(/\/[\w\-+/=]{20,}/g, '/[secret_path]') +
  query
    .split('&')
    .map((pair) => pair.replace(/^([^=]*=)[\w\-+/=]{20,}$/, '$1[secret_param]'))
    .join('&');

/** Long names with dashes have their letters in one case. */
const isBase64Url = (run: string) => /[-_]/.test(run) && /[a-z]/.test(run) && /[A-Z]/.test(run);

/** The escapes of JSON and of links stand between words, although they hold letters. A word before ":" or "=" is a label. */
const tokens = /\\[nrt]|\\u[0-9a-fA-F]{4}|%(?:25)*[0-9a-fA-F]{2}|(\p{L}+)(\d{0,2}\\{0,3}"?[:=])?/gu;

/**
 * Twelve words of the list among sixteen are a phrase, whatever stands around or between them: one with a few mistyped
 * words, or with a sentence before it, is as good as the phrase.
 */
function maskPhrases(text: string): string {
  const listed: { place: number; start: number; end: number }[] = [];
  let place = 0;
  for (const { 1: word, 2: label, index } of text.matchAll(tokens)) {
    if (!word) continue;
    if (phraseWords.has(word.toLowerCase())) listed.push({ place: place++, start: index, end: index + word.length });
    else if (!label) place++;
  }

  let masked = '';
  let done = 0;
  for (const [index, first] of listed.entries()) {
    const last = listed[index + 11];
    if (!last || last.place - first.place >= 16) continue;
    if (first.start >= done) masked += text.slice(done, first.start) + PHRASE;
    done = last.end;
  }
  return masked + text.slice(done);
}

const isByteList = (list: unknown[]) =>
  list.length >= 20 && list.every((item) => Number.isInteger(item) && (item as number) >= 0 && (item as number) < 256);
