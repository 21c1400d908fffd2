// Anybody can make an address that begins and ends like another. Who does so sends next to nothing, and waits for the user
// to copy it from the history in place of the real one.

/** The same for all that look alike: a large i is drawn like a small L, and nobody minds the case of a letter. */
const lookOf = (letters: string) => letters.toLowerCase().replace(/[il]/g, '1').replaceAll('o', '0');

/** What a row shows of an address. */
const endsOf = (key: string) => lookOf(key.slice(0, 4) + key.slice(-4));

const LETTERS = 'ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789-_';
/** By which the checksums of an address's bounceable and its other form differ, whatever the address. */
const FORMS_DIFFER = 0x5dc5;
const inOtherForm = (letter: string, place: number) =>
  LETTERS[LETTERS.indexOf(letter) ^ ((FORMS_DIFFER >> (18 - 6 * place)) & 63)];

/** One for each form of a TON address: screens show either. The second of a Solana address means nothing, and does no harm. */
const readingsOf = (key: string) => [
  endsOf(key),
  lookOf(key.slice(0, 4) + Array.from(key.slice(-4), inOtherForm).join('')),
];

/** How well the user knows somebody. */
export interface Acquaintance {
  /** The first time, in Unix seconds. */
  since: number;
  /** The most that changed hands at once, either way, in REZA or dollars. */
  worth: number;
}

/** By address: on TON in the network's friendly form. */
export type Acquaintances = ReadonlyMap<string, Acquaintance>;

/** Whoever is in no loaded history may be on an older page. */
const unread: Acquaintance = { since: Infinity, worth: 10 };

/** Whoever comes later has to give ten times as much. Next to nothing never helps, whenever it came. */
function isBetterKnown(one: Acquaintance, other: Acquaintance): boolean {
  // Within the same second nobody can tell who came first: a thief's answer takes no longer.
  const share = one.since === other.since ? 10 : one.since < other.since ? 0.1 : 1000;
  return one.worth > other.worth * share;
}

/**
 * Gives what tells whether an address reads like that of somebody whom the user knows better. Nobody of `familiar` is ever
 * an impostor.
 */
export function impostorsOf(familiar: Acquaintances, met: Acquaintances): (key: string) => boolean {
  const alike = new Map<string, Acquaintance[]>();
  // Who stands in both counts as both: a payment of today doesn't make a friend of last year a new one.
  for (const [key, acquaintance] of [...familiar, ...met]) {
    for (const reading of readingsOf(key)) {
      if (!alike.get(reading)?.push(acquaintance)) alike.set(reading, [acquaintance]);
    }
  }
  return (key) => {
    if (familiar.has(key)) return false;
    const own = met.get(key) ?? unread;
    return readingsOf(key).some((reading) => alike.get(reading)?.some((other) => isBetterKnown(other, own)));
  };
}
