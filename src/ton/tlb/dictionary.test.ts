/*
 * Checks that dictionaries are written in one canonical form and read back the same, whether
 * whole, pruned or malformed. Most cases build a dictionary in memory, turn it into a cell and
 * open a second one on that cell. That matters because a dictionary opened on a cell answers `get`
 * and `has` by walking the cells, and reads everything only for `size`, iteration or a change.
 * Hand-built cells stand in where the writer would never produce such input.
 */
import { describe, expect, it } from 'vitest';
import { toHex } from '../bytes';
import { beginCell } from '../cell/Builder';
import { Cell } from '../cell/Cell';
import { bits, bytes, coins, type FixedCodec, int, ref, uint, uintBig } from './codecs';
import { Dictionary } from './dictionary';

/** The bits of a label, read one by one, with the rest of its cell. */
const label = (cell: Cell, count: number) => cell.beginParse().loadUint(count).toString(2).padStart(count, '0');

describe('dictionaries', () => {
  it('writes the shortest of the three forms of a label', () => {
    // The only entry has its whole key as the root's label, so the label's length equals
    // `keyBits`.
    const single = (key: number, keyBits: number) => new Dictionary(uint(keyBits), uint(8)).set(key, 0xff).toCell()!;
    // Length in ones, closed by a zero; then the bits.
    expect(label(single(0b10, 2), 6)).toBe('011010');
    // Length as a number.
    expect(label(single(0b10110010, 8), 14)).toBe('10100010110010');
    // One repeated bit, and the length as a number.
    expect(label(single(0b11111111, 8), 7)).toBe('1111000');
    // Same form as above with a repeated 0: `110`, then the length 8 in four bits, `1000`.
    expect(label(single(0, 8), 7)).toBe('1101000');
  });

  it('finds, changes and removes entries, in any order of writing', () => {
    // A fixed seed gives the same keys on every run, so a failure can be repeated.
    const next = (
      (state) => () =>
        (state = (Math.imul(state, 48271) >>> 0) % 0x7fffffff)
    )(11);
    for (const [codec, size] of [
      [uint(5), 20],
      [int(33), 200],
      [uint(16), 400],
    ] as [FixedCodec<number>, number][]) {
      // The exponent stays below the key's width, so the top bit is 0 even for `int(33)`. Numeric
      // order is then also the order of the bits, which the sort below relies on. Duplicates fall
      // away: 20 draws for `uint(5)` leave at most 16 keys.
      const keys = new Set(Array.from({ length: size }, () => next() % 2 ** Math.min(codec.bits - 1, 30)));
      const wanted = new Map([...keys].map((key) => [key, BigInt(key) ** 2n]));
      const written = new Dictionary(codec, coins);
      for (const [key, value] of wanted) written.set(key, value);
      const root = written.toCell()!;

      const backwards = new Dictionary(codec, coins);
      for (const [key, value] of [...wanted].reverse()) backwards.set(key, value);
      // Equal hashes mean equal trees: entries are sorted before writing, so the order of `set`
      // calls must not show.
      expect(toHex(backwards.toCell()!.hash())).toBe(toHex(root.hash()));

      const sorted = [...wanted].sort(([a], [b]) => a - b);
      expect([...new Dictionary(codec, coins, root)]).toEqual(sorted);

      // Nothing has asked for all entries yet, so these lookups follow single paths through the
      // cells.
      const read = new Dictionary(codec, coins, root);
      for (const [key, value] of wanted) expect(read.get(key)).toBe(value);
      for (let i = 0; i < 50; i++) {
        const key = next() % 2 ** Math.min(codec.bits - 1, 30);
        expect(read.has(key)).toBe(wanted.has(key));
      }

      const [[first, value], ...others] = sorted as [[number, bigint], ...[number, bigint][]];
      expect(read.delete(first)).toBe(true);
      expect([...new Dictionary(codec, coins, read.toCell())]).toEqual(others);
      // The restored key goes in last, so this also needs the entries to be sorted again before
      // writing.
      expect(toHex(read.set(first, value).toCell()!.hash())).toBe(toHex(root.hash()));
    }
  });

  it('keeps negative keys in the order of their bits', () => {
    // -71 has its sign bit set, so it lies in the right branch, after 34.
    const dictionary = new Dictionary(int(32), uint(8)).set(-71, 1).set(34, 2).set(0, 3);
    expect(new Dictionary(int(32), uint(8), dictionary.toCell()).keys()).toEqual([0, 34, -71]);
  });

  it('stands in a reference or in the cell itself', () => {
    // One key makes the root a leaf, where `loadDirect` must read the value to find the end. Three
    // keys make it a fork, which ends after two references.
    for (const keys of [[7], [7, 9, 200]]) {
      const dictionary = new Dictionary(uint(8), uint(8));
      for (const key of keys) dictionary.set(key, key);
      const cell = beginCell();
      dictionary.store(cell);
      dictionary.storeDirect(cell);
      // The marker follows the direct dictionary at once, so it reads back right only if
      // `loadDirect` consumed exactly its own bits.
      const slice = cell.storeUint(0xabc, 12).endCell().beginParse();
      expect(Dictionary.load(slice, uint(8), uint(8)).keys()).toEqual(keys);
      expect(Dictionary.loadDirect(slice, uint(8), uint(8)).keys()).toEqual(keys);
      expect(slice.loadUint(12)).toBe(0xabc);
      slice.endParse();
    }
    const empty = beginCell();
    new Dictionary(uint(8), uint(8)).store(empty);
    expect(Dictionary.load(empty.endCell().beginParse(), uint(8), uint(8)).size).toBe(0);
    expect(() => new Dictionary(uint(8), uint(8)).storeDirect(empty)).toThrow();
  });

  it('reads what a proof has left of it', () => {
    const root = new Dictionary(uint(8), uint(8)).set(1, 10).set(2, 20).set(200, 30).toCell()!;
    // Keys 1 and 2 start with a 0 bit and 200 with a 1 bit, so the root forks at once: 1 and 2 are
    // left, 200 is right.
    const [left, right] = root.refs as [Cell, Cell];
    const pruned = beginCell()
      .storeUint(0x0101, 16)
      .storeBytes(left.hash())
      .storeUint(left.depth(), 16)
      .endCell('pruned');
    const partial = beginCell()
      .storeBits(root.beginParse().loadBits(root.bitLength), 0, root.bitLength)
      .storeRef(pruned)
      .storeRef(right)
      .endCell();

    const dictionary = new Dictionary(uint(8), uint(8), partial);
    expect(dictionary.get(200)).toBe(30);
    expect(() => dictionary.get(1)).toThrow('pruned');
    expect(() => dictionary.size).toThrow('pruned');
    const known = new Dictionary(uint(8), uint(8), partial, { partial: true });
    expect([...known]).toEqual([[200, 30]]);
    expect(() => known.set(3, 3)).toThrow();
  });

  it('refuses hostile cells at once', () => {
    // Both branches of each fork are the same cell.
    let cell = beginCell().storeUint(0, 2).endCell();
    // 31 distinct cells stand for 2 ** 30 entries. One lookup visits 31 of them, while a full
    // reading has to stop at the limit.
    for (let i = 0; i < 30; i++) cell = beginCell().storeUint(0, 2).storeRef(cell).storeRef(cell).endCell();
    const endless = new Dictionary(uint(30), bits(0), cell);
    expect(endless.has(123_456_789)).toBe(true);
    expect(() => endless.size).toThrow('Too many entries');

    let full = beginCell().storeUint(0, 2).endCell();
    for (let i = 0; i < 16; i++) full = beginCell().storeUint(0, 2).storeRef(full).storeRef(full).endCell();
    // Sixteen forks give 2 ** 16 entries, exactly the limit, which is still allowed. The extra
    // leaf below makes it 65,537.
    expect(new Dictionary(uint(16), bits(0), full).size).toBe(65_536);
    const single = new Dictionary(uint(16), bits(0)).set(0, new Uint8Array()).toCell()!;
    const more = beginCell().storeUint(0, 2).storeRef(full).storeRef(single).endCell();
    expect(() => new Dictionary(uint(17), bits(0), more).size).toThrow('Too many entries');

    for (const [text, count] of [
      ['10' + '1001' + '111111111', 15], // nine bits
      ['111' + '1001', 7],
      ['0' + '1111111110' + '111111111', 20],
    ] as const) {
      // Each label claims nine bits for a key of eight. The zeros behind it keep the slice from
      // running out first, so the length check is what raises.
      const wrong = beginCell().storeUint(Number.parseInt(text, 2), count).storeUint(0, 100).endCell();
      expect(() => new Dictionary(uint(8), uint(8), wrong).get(255)).toThrow('longer than the key');
      expect(() => new Dictionary(uint(8), uint(8), wrong).size).toThrow('longer than the key');
    }
  });

  it('is as deep as its keys are long, and no deeper', () => {
    const dictionary = new Dictionary(bits(1023), bits(0));
    const key = new Uint8Array(128);
    for (let bit = 0; bit < 1023; bit++) {
      // `with` copies, so `key` stays all zeros for the last entry. Bit 10, for example, sets 0x20
      // in byte 1.
      dictionary.set(key.with(bit >>> 3, 0x80 >> (bit & 7)), new Uint8Array());
    }
    const root = dictionary.set(key, new Uint8Array()).toCell()!;
    // The all-zero path forks at each of the 1023 bits, since one key leaves it there.
    expect(root.depth()).toBe(1023);
    expect(new Dictionary(bits(1023), bits(0), root).size).toBe(1024);
  });

  it('takes keys of exactly the right size', () => {
    expect(() => new Dictionary(bytes(32), ref).set(new Uint8Array(31), Cell.EMPTY)).toThrow();
    // The largest key of 64 bits is 2 ** 64 - 1. `set` encodes the key at once, so the error comes
    // here and not when the cell is written.
    expect(() => new Dictionary(uintBig(64), ref).set(2n ** 64n, Cell.EMPTY)).toThrow();
  });
});
