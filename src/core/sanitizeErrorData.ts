import { wordlist } from '@scure/bip39/wordlists/english.js';

const phraseWords = new Set(wordlist);
const PHRASE = '[seed_phrase_removed]';
const BYTES = '[uint8array_object]';

/** Masks secrets and long opaque data in a text. */
export function sanitizeErrorData<Text extends string | undefined>(text: Text): Text {
  if (!text) return text;
  const masked = text
    .replace(/https?:\/\/[^\s?#]*/gi, (url) => url.replace(/\/[\w\-+/=]{20,}/g, '/[secret_path]'))
    .replace(/(https?:\/\/[^\s?#]*\?)([^\s#]*)/gi, (_url, start: string, query: string) => start + maskQuery(query))
    .replace(/[\w-]{8,}\.[\w-]{8,}\.[\w-]{32,}/g, '[session_token]')
    .replace(/0x[0-9a-fA-F]{20,}/g, '[hex_string_data]')
    .replace(/[0-9a-fA-F]{2}(?:[: -][0-9a-fA-F]{2}){9,}/g, '[hex_string_data]')
    .replace(/\b[0-9a-fA-F]{40,}\b/g, '[hex_string_data]')
    .replace(/\b[A-Za-z0-9+/]{32,}={0,2}(?![A-Za-z0-9+/=])/g, '[base64_string_data]')
    .replace(/\b[1-9A-HJ-NP-Za-km-z]{32,}\b/g, '[base58_string_data]')
    .replace(/\d{1,3}(?:,\d{1,3}){19,}/g, BYTES);
  return maskPhrases(masked) as Text;
}

/** Masks every text inside a value; whole lists go when they spell a recovery phrase or bytes. */
export function sanitizeErrorValue(value: unknown, parents: readonly unknown[] = []): unknown {
  if (typeof value === 'string') return sanitizeErrorData(value);
  if (typeof value !== 'object' || value === null) return value;
  if (parents.includes(value)) return '[circular]';
  if (ArrayBuffer.isView(value) || value instanceof ArrayBuffer || isByteList(Object.values(value))) return BYTES;

  const path = [...parents, value];
  if (!Array.isArray(value)) {
    return Object.fromEntries(Object.entries(value).map(([key, member]) => [key, sanitizeErrorValue(member, path)]));
  }
  const words = value.filter((item) => typeof item === 'string').join(' ');
  return maskPhrases(words) === words ? value.map((item) => sanitizeErrorValue(item, path)) : PHRASE;
}

const maskQuery = (query: string) =>
  query
    .split('&')
    .map((pair) => pair.replace(/^([^=]*=)[\w\-+/=]{20,}$/, '$1[secret_param]'))
    .join('&');

/**
 * Twelve or more words of the list in a row are a phrase, whatever stands around them: a phrase with one mistyped word,
 * or with a sentence before it, is as good as the phrase.
 */
function maskPhrases(text: string): string {
  let masked = '';
  let done = 0;
  let run: { start: number; end: number; length: number } | undefined;

  const endRun = () => {
    if (run && run.length >= 12) {
      masked += text.slice(done, run.start) + PHRASE;
      done = run.end;
    }
    run = undefined;
  };
  for (const { 0: word, index } of text.matchAll(/\p{L}+/gu)) {
    if (!phraseWords.has(word.toLowerCase())) {
      endRun();
      continue;
    }
    run ??= { start: index, end: index, length: 0 };
    run.end = index + word.length;
    run.length++;
  }
  endRun();
  return masked + text.slice(done);
}

const isByteList = (list: unknown[]) =>
  list.length >= 20 && list.every((item) => Number.isInteger(item) && (item as number) >= 0 && (item as number) < 256);
