// Anybody can make an address that begins and ends like another.

/** The first are the ends of the address as it is written. */
export type Readings = readonly [ends: string, inOtherForm: string];

/** The same for all that look alike: a large i is drawn like a small L. */
const lookOf = (letters: string) => letters.replace(/[Il]/g, '1').replaceAll('O', '0');

/** What a row shows of an address. */
export const endsOf = (key: string) => lookOf(key.slice(0, 4) + key.slice(-4));

const LETTERS = 'ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789-_';
/** By which the checksums of an address's bounceable and its other form differ, whatever the address. */
const FORMS_DIFFER = 0x5dc5;
const inOtherForm = (letter: string, place: number) =>
  LETTERS[LETTERS.indexOf(letter) ^ ((FORMS_DIFFER >> (18 - 6 * place)) & 63)];

/** One for each form of a TON address: screens show either. The second of a Solana address means nothing, and does no harm. */
export const readingsOf = (key: string): Readings => [
  endsOf(key),
  lookOf(key.slice(0, 4) + Array.from(key.slice(-4), inOtherForm).join('')),
];

/** Gives what tells whether one of these reads like one of `keys`. */
export function readingLike(keys: Iterable<string>): (readings: readonly string[]) => boolean {
  const taken = new Set([...keys].flatMap(readingsOf));
  return (readings) => readings.some((reading) => taken.has(reading));
}

/** Gives what tells whether an address, written as `familiar` is, passes for one of those without being any. */
export function impostorsOf(familiar: ReadonlySet<string>): (key: string) => boolean {
  const isTaken = readingLike(familiar);
  return (key) => !familiar.has(key) && isTaken(readingsOf(key));
}

/** With whomever the user has paid, but for impostors: a site can slip a payment to one in among those that the user means. */
export function withPaid(familiar: ReadonlySet<string>, paid: readonly string[]): ReadonlySet<string> {
  const isImpostor = impostorsOf(familiar);
  return new Set([...familiar, ...[...new Set(paid)].filter((key) => !isImpostor(key))]);
}
