/*
 * Checks that texts survive being split over a chain of cells, and which bodies count as having no
 * text.
 */
import { describe, expect, it } from 'vitest';
import { beginCell } from './cell/Builder';
import { Cell } from './cell/Cell';
import { commentBody, readComment } from './comment';

describe('comments', () => {
  it('go on in further cells, also in the middle of a letter', () => {
    // A cell holds 127 whole bytes and the prefix takes 4, so 123 letters fill the first cell and
    // the 124th starts another. 'я' has two bytes, so the first cell ends inside a letter.
    for (const text of ['', 'hello', 'a'.repeat(123), 'a'.repeat(124), 'я'.repeat(200), '😀'.repeat(1000)]) {
      expect(readComment(commentBody(text))).toBe(text);
    }
    const long = commentBody('a'.repeat(123 + 127 + 1));
    expect([long, long.refs[0]!, long.refs[0]!.refs[0]!].map((cell) => cell.bitLength / 8)).toEqual([127, 127, 1]);
    expect(() => commentBody('a'.repeat(200_000))).toThrow('too deep');
  });

  it('end with their last whole byte', () => {
    // The 7 bits after 'A' make no byte and are dropped.
    expect(readComment(beginCell().storeUint(0, 32).storeUint(65, 8).storeUint(1, 7).endCell())).toBe('A');
  });

  it('are absent from bodies that carry no text', () => {
    const text = () => beginCell().storeUint(0, 32);
    for (const body of [
      Cell.EMPTY,
      beginCell().storeUint(0, 31).endCell(),
      beginCell().storeUint(1, 32).storeUint(65, 8).endCell(),
      text().storeRef(Cell.EMPTY).storeRef(Cell.EMPTY).endCell(),
      text().storeRef(beginCell().storeUint(2, 8).storeUint(0, 256).endCell('library')).endCell(),
    ]) {
      expect(readComment(body)).toBeNull();
    }
  });
});
