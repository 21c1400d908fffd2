// Anybody can make an address that begins and ends like another.

/** The first are the ends of the address as it is written. */
export type Readings = readonly [ends: string, inOtherForm: string];

/** The same for all that look alike: a large i is drawn like a small L, and nobody minds the case of a letter. */
const lookOf = (letters: string) => letters.toLowerCase().replace(/[il]/g, '1').replaceAll('o', '0');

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

export interface Payment {
  /** Of whoever was paid: on TON the network's friendly form. */
  key: string;
  /** Unix seconds. */
  time: number;
}

/** By address, as a `Payment` has it: since when the user knows somebody, in Unix seconds. */
export type Familiar = ReadonlyMap<string, number>;

/**
 * With whomever a history says to be paid. Of those who read alike, the one whom the user knew first is the real one: a later
 * payment may have gone to an impostor. But nobody of `familiar` is left out: what has told them apart may not be loaded yet.
 */
export function withPaid(familiar: Familiar, newestFirst: readonly Payment[]): ReadonlySet<string> {
  const known = new Set(familiar.keys());
  const taken = new Map<string, number>();
  const take = (readings: Readings, time: number) => {
    for (const reading of readings) taken.set(reading, Math.min(time, taken.get(reading) ?? time));
  };
  for (const [key, time] of familiar) take(readingsOf(key), time);

  const seen = new Set<string>();
  for (const { key, time } of [...newestFirst].reverse().sort((one, other) => one.time - other.time)) {
    if (seen.has(key)) continue;
    seen.add(key);
    const readings = readingsOf(key);
    const isLater = readings.some((reading) => (taken.get(reading) ?? Infinity) < time);
    if (isLater && !known.has(key)) continue;
    known.add(key);
    take(readings, time);
  }
  return known;
}
