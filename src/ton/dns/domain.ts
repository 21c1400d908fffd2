/*
 * Checks a typed name and turns a domain into the bytes a resolver is asked with. The two
 * functions don't call each other: domainToBytes applies rules of its own and reports a refusal by
 * raising an error.
 */
import { utf8 } from '../bytes';

/** Checks a name as people type it, lower-cased and without its zone. */
export function validateDomain(name: string): boolean {
  const labels = name.split('.');
  return (
    labels.at(-1)!.length >= 4 &&
    labels.every((label) => label.length <= 126 && /^[a-z0-9]([a-z0-9-]*[a-z0-9])?$/.test(label))
  );
}

/** The form that resolvers read: "alice.ton" becomes "\0ton\0alice\0". */
export function domainToBytes(domain: string): Uint8Array {
  if (!domain) {
    throw new Error('empty domain');
  }
  if (domain === '.') {
    return new Uint8Array([0]);
  }
  const text = domain.toLowerCase();
  const codes = Array.from(text, (character) => character.codePointAt(0)!);
  if (codes.some((code) => code <= 32)) {
    throw new Error('bytes in range 0..32 are not allowed in domain names');
  }
  if (codes.some((code) => code >= 127 && code <= 159)) {
    throw new Error('bytes in range 127..159 are not allowed in domain names');
  }
  const labels = text.split('.');
  if (labels.includes('')) {
    throw new Error('domain name cannot have an empty component');
  }
  const joined = labels
    .reverse()
    .map((label) => `${label}\0`)
    .join('');
  // "alice.ton" joins to 10 characters and becomes 11 bytes with the zero in front; from 126
  // characters on, the text is left as it is.
  return utf8.encode(joined.length < 126 ? `\0${joined}` : joined);
}
