/*
 * Checks reading and writing of bags of cells, by round trips and with bytes put together by hand.
 * `bag` sets a header before raw cell data and lets a case claim counts that the data does not
 * bear out, while `links` makes data for cells that just refer to others. These bags carry no
 * checksum, so a malformed one gets as far as the check of its structure.
 */
import { describe, expect, it } from 'vitest';
import { concatBytes, fromHex, toHex } from '../bytes';
import { beginCell } from './Builder';
import { readBoc, writeBoc } from './boc';
import { Cell } from './Cell';

/** A bag without checksum whose counts and references take four bytes. */
function bag(data: Uint8Array, { cells = 1, size = data.length, root = 0, flags = 0 } = {}): Uint8Array {
  // Six bytes for magic, flags and offset size, then five four-byte numbers: cells, roots, absent
  // cells, data size and the one root's index.
  const header = new DataView(new ArrayBuffer(26));
  header.setUint32(0, 0xb5ee9c72);
  header.setUint8(4, flags | 4);
  header.setUint8(5, 4);
  for (const [i, value] of [cells, 1, 0, size, root].entries()) header.setUint32(6 + 4 * i, value);
  return concatBytes(new Uint8Array(header.buffer), data);
}

/** Empty cells that refer to one cell each. */
function links(count: number, target: (i: number) => number): Uint8Array {
  // Six bytes a cell: one reference, a zero byte for no data, and the four-byte index of the
  // target.
  const data = new DataView(new ArrayBuffer(6 * count));
  for (let i = 0; i < count; i++) {
    data.setUint8(6 * i, 1);
    data.setUint32(6 * i + 2, target(i));
  }
  return new Uint8Array(data.buffer);
}

const leaf = beginCell().storeUint(0xab, 8).endCell();
const root = beginCell().storeUint(5, 3).storeRef(leaf).endCell();

describe('bags of cells', () => {
  it('reads several roots', () => {
    const roots = readBoc(writeBoc([root, leaf], { crc32c: false }));
    expect(roots.map((cell) => cell.equals(leaf))).toEqual([false, true]);
    expect(() => Cell.fromBoc(writeBoc([root, leaf]))).toThrow('one root');
  });

  it('skips an index and computes stored hashes anew', () => {
    const index = '0000002d00000052';
    // A false hash and a depth of 7, 34 bytes in all, which the reader has to step over.
    const wrong = `${'11'.repeat(32)}0007`;
    const cells = fromHex(`${index}1101${wrong}b0000000011002${wrong}ab`);
    // The header's data size does not count the index, hence 8 bytes less.
    const cell = Cell.fromBoc(bag(cells, { cells: 2, size: cells.length - 8, flags: 0x80 }));
    expect(toHex(cell.hash())).toBe(toHex(root.hash()));
    expect(cell.depth()).toBe(1);
  });

  it('refuses a bag cut at any byte, and any changed byte', () => {
    const bytes = root.toBoc();
    for (let i = 0; i < bytes.length; i++) {
      expect(() => Cell.fromBoc(bytes.subarray(0, i))).toThrow();
      // `with` returns a copy, so each round changes one bit of the intact bag.
      expect(() => Cell.fromBoc(bytes.with(i, bytes[i]! ^ 1))).toThrow();
    }
    expect(() => Cell.fromBoc(concatBytes(bytes, new Uint8Array(1)))).toThrow();
  });

  it.each([
    [
      'four billion cells',
      'Invalid bag',
      bag(
        links(1, () => 1),
        { cells: 2 ** 32 - 1 },
      ),
    ],
    [
      'four billion bytes',
      'ends too early',
      bag(
        links(1, () => 1),
        { size: 2 ** 32 - 1 },
      ),
    ],
    ['a root that is not there', 'Invalid bag', bag(new Uint8Array(2), { root: 1 })],
    ['a cell that refers to itself', 'refers to itself', bag(links(1, () => 0))],
    [
      'a cell that refers back',
      'refers to itself',
      bag(
        links(2, (i) => 1 - i),
        { cells: 2 },
      ),
    ],
    ['a reference out of the bag', 'refers to itself', bag(links(1, () => 1))],
    ['five references', 'Invalid bag', bag(fromHex(`0500${'00000001'.repeat(5)}`))],
    ['a cell without its data', 'Invalid bag', bag(fromHex('0002'))],
    ['data that never closes', 'Invalid end', bag(fromHex('000100'))],
    ['an exotic cell of no kind', 'Unknown kind', bag(fromHex('080209'))],
    [
      'a million cells, one below the other',
      'too deep',
      bag(
        concatBytes(
          links(999_999, (i) => i + 1),
          new Uint8Array(2),
        ),
        { cells: 1_000_000 },
      ),
    ],
  ])('refuses %s', (_, message, bytes) => {
    expect(() => readBoc(bytes)).toThrow(message);
  });

  it('takes a thousand levels of four references to one cell', () => {
    let cell = Cell.EMPTY;
    for (let i = 0; i < 1000; i++)
      cell = beginCell().storeRef(cell).storeRef(cell).storeRef(cell).storeRef(cell).endCell();
    const read = Cell.fromBoc(cell.toBoc());
    // Equal cells are written once, so 1001 remain of the 4^1000 paths. Counts, references and the
    // data size of 10002 take two bytes each: the header is 6 + 2 * 4 + 2 = 16, a linking cell 2 +
    // 4 * 2 = 10, the empty one 2 and the checksum 4.
    expect(read.toBoc()).toHaveLength(16 + 1000 * 10 + 2 + 4);
    expect(read.equals(cell)).toBe(true);
  });
});
