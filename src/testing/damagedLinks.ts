/*
 * Turns the sample links into a repeatable stream of broken ones. One seeded generator decides the
 * sample, the number of faults, their kinds and their places, so adding or reordering a draw
 * changes what a known seed yields. Faults build on one another: a later one works on the text
 * that an earlier one left.
 */
import { toBase64, toUrlSafe } from '@/ton/bytes';
import { writeBoc } from '@/ton/cell/boc';
import { Cell } from '@/ton/cell/Cell';
import { sampleLinks } from './sampleLinks';
import { seededRandom } from './seededRandom';

const BAG = /te6cc[\w%-]+/g;
const STRANGE = [...'\0\t\n\x7f \u202e\ud800é/\\?#&=@:.,+-_', '%', '%2', '%zz', '%25', '%25E0', '%00', '%C0%80', '😀'];
const NUMBERS = [2n ** 53n, 2n ** 120n - 1n, 2n ** 120n, 10n ** 400n, -1n, '1e999', '0x10', 'NaN', '1,5', ''];
const KEYS = ['__proto__', '__proto__[x]', 'constructor', 'toString', 'type', 'addresses', 'text', 'AMOUNT', 'exp'];

/** The sample links, each with one to three faults. The same seed gives the same links. */
export function* damagedLinks(seed: number, count: number): Generator<string> {
  const random = seededRandom(seed);
  const below = (limit: number) => Math.floor(random() * limit);
  const oneOf = <Item>(items: readonly Item[]) => items[below(items.length)]!;

  function flipBit(bag: string): string {
    // An earlier fault may have left a bag that no longer decodes. It then stays as it is.
    try {
      // Without its checksum, or the fault would get no further than that.
      const bytes = writeBoc([Cell.fromBase64(decodeURIComponent(bag))], { crc32c: false });
      // The mask has exactly one bit set, so the byte is sure to change: a draw of 3 gives 8, and
      // 0x05 becomes 0x0d.
      bytes[below(bytes.length)]! ^= 1 << below(8);
      return toUrlSafe(toBase64(bytes));
    } catch {
      return bag;
    }
  }

  const damages: ((link: string, at: number) => string)[] = [
    (link, at) => link.slice(0, at),
    (link, at) => link.slice(0, at) + link.slice(at + 1 + below(5)),
    (link, at) => link.slice(0, at) + link.slice(at, at + 1 + below(20)).repeat(1 + below(40)) + link.slice(at),
    (link, at) => link.slice(0, at) + link.charAt(at + 1) + link.charAt(at) + link.slice(at + 2),
    (link, at) => link.slice(0, at) + oneOf(STRANGE) + link.slice(at + below(2)),
    (link) => link.replace(/=\d+/g, (value) => (below(2) ? value : `=${oneOf(NUMBERS)}`)),
    (link) => `${link}${link.includes('?') ? '&' : '?'}${oneOf(KEYS)}=${oneOf(NUMBERS)}`,
    (link) => link.replace(BAG, flipBit),
  ];

  for (let made = 0; made < count; ) {
    const [sample] = oneOf(sampleLinks);
    let link = sample;
    for (let faults = 1 + below(3); faults > 0; faults--) {
      // More often near the end: a broken scheme or host ends the reading at once.
      link = oneOf(damages)(link, Math.floor(Math.sqrt(random()) * link.length));
    }
    // Faults can come to nothing, as when two equal characters swap places. Such a try isn't
    // counted, so exactly `count` links come out.
    if (link === sample) continue;
    made++;
    yield link;
  }
}
