/*
 * Checks the stack format in both directions and the reader that hands out typed items. Items are
 * written with `serializeStack` and parsed back, or compared with cells laid out by hand where the
 * exact bits matter. Other cases feed in stacks whose claimed or unfolded size is far beyond their
 * cells, and lists too long for recursion.
 */
import { describe, expect, it } from 'vitest';
import { Address } from '../address';
import { beginCell } from '../cell/Builder';
import { Cell } from '../cell/Cell';
import { parseStack, serializeStack, type TupleItem, TupleReader } from './stack';

const int = (value: number | bigint): TupleItem => ({ type: 'int', value: BigInt(value) });
const tuple = (...items: TupleItem[]): TupleItem => ({ type: 'tuple', items });
const NULL: TupleItem = { type: 'null' };
/**
 * Folds from the right: 1 and 2 become (1, (2, null)), and no items become null.
 */
const list = (items: TupleItem[]) => items.reduceRight<TupleItem>((rest, item) => tuple(item, rest), NULL);

const address = new Address(-1, new Uint8Array(32).fill(7));
const withAddress = beginCell().storeAddress(address).endCell();

describe('stacks', () => {
  it('reads what it wrote', () => {
    // -1 fits the short form of 64 bits, 2^63 is the first positive number that does not, and
    // -(2^256) is the lowest that 257 bits hold. Tuples of none, one, two and more items each use
    // their references differently, and 255 items are the most allowed.
    const items: TupleItem[] = [
      int(-1),
      int(2n ** 63n),
      int(-(2n ** 256n)),
      { type: 'nan' },
      NULL,
      { type: 'cell', cell: withAddress },
      { type: 'slice', cell: withAddress },
      { type: 'builder', cell: Cell.EMPTY },
      tuple(),
      tuple(int(1)),
      tuple(int(1), tuple(int(2), NULL)),
      tuple(...Array.from({ length: 255 }, (_, i) => int(i))),
    ];
    expect(parseStack(serializeStack(items))).toEqual(items);
    expect(parseStack(serializeStack([]))).toEqual([]);
  });

  it('writes the layout of the virtual machine', () => {
    // Two items: the lower one in the reference, the upper one beside it.
    const cell = serializeStack([int(5), { type: 'cell', cell: withAddress }]);
    // The lower cell has no count, as only the top cell starts with the 24-bit number of items.
    // Its reference leads to the empty cell that ends the stack.
    const below = beginCell().storeUint(1, 8).storeInt(5, 64).storeRef(Cell.EMPTY).endCell();
    expect(
      cell.equals(beginCell().storeUint(2, 24).storeRef(below).storeUint(3, 8).storeRef(withAddress).endCell()),
    ).toBe(true);
  });

  it('reads a part of a cell as a slice', () => {
    // With bits 4 to 12 and references 1 to 2, the part is 0xbc and the second reference alone.
    // Both upper bounds are exclusive.
    const whole = beginCell().storeUint(0xabcd, 16).storeRef(Cell.EMPTY).storeRef(withAddress).endCell();
    const slice = (from: number, to: number) =>
      beginCell()
        .storeUint(1, 24)
        .storeRef(Cell.EMPTY)
        .storeUint(4, 8)
        .storeRef(whole)
        .storeUint(from, 10)
        .storeUint(to, 10)
        .storeUint(1, 3)
        .storeUint(2, 3)
        .endCell();
    const [item] = parseStack(slice(4, 12));
    expect(item).toMatchObject({ type: 'slice' });
    expect(
      new TupleReader([item!]).readCell().equals(beginCell().storeUint(0xbc, 8).storeRef(withAddress).endCell()),
    ).toBe(true);
    // The cell has 16 bits, so an end of 17 is refused.
    expect(() => parseStack(slice(4, 17))).toThrow('beyond its cell');
  });

  it('refuses hostile stacks at once', () => {
    const claims = beginCell()
      .storeUint(2 ** 24 - 1, 24)
      .storeRef(Cell.EMPTY)
      .storeUint(0, 8)
      .endCell();
    // The count claims 16,777,215 items, but the second one already lacks its cell. Nothing is set
    // aside for the claim in advance.
    expect(() => parseStack(claims)).toThrow();
    // Each tuple holds the one below twice.
    let item = beginCell().storeUint(0, 8).endCell();
    // 501 distinct cells unfold to 2^501 - 1 items, so the number of cells bounds nothing. The
    // reader counts items as it goes and gives up beyond 65,536.
    for (let i = 0; i < 500; i++)
      item = beginCell().storeUint(7, 8).storeUint(2, 16).storeRef(item).storeRef(item).endCell();
    // The empty cell comes first because the reader takes the first reference as the rest of the
    // stack and the next two as the tuple's.
    const doubling = beginCell().storeUint(1, 24).storeRef(Cell.EMPTY).storeSlice(item.beginParse()).endCell();
    expect(() => parseStack(doubling)).toThrow('Too many items');
    // Writing a tuple is recursive, so a limit on nesting ends it with a clear error long before
    // 100,000 levels.
    expect(() => serializeStack([list(Array.from({ length: 100_000 }, () => NULL))])).toThrow('nested');
  });
});

describe('TupleReader', () => {
  it('hands out typed items from the first on', () => {
    const items = [int(1), int(2n ** 80n), int(-1), NULL, NULL, NULL, tuple(int(7), int(8)), int(9)];
    const stack = new TupleReader([...items, { type: 'slice', cell: withAddress }, { type: 'cell', cell: Cell.EMPTY }]);
    expect(stack.readNumber()).toBe(1);
    expect(stack.readBigNumber()).toBe(2n ** 80n);
    expect(stack.readBoolean()).toBe(true);
    // Each of the three calls uses up one null; the tuple comes next only if all three are taken.
    expect([stack.readCellOpt(), stack.readAddressOpt(), stack.readTupleOpt()]).toEqual([null, null, null]);
    expect(stack.readTuple().skip().readNumber()).toBe(8);
    expect(stack.skip().readAddress().equals(address)).toBe(true);
    expect(stack.remaining).toBe(1);
    // The item is taken off before its type is checked, so this failed read still consumes the
    // cell and the stack is empty in the next line.
    expect(() => stack.readNumber()).toThrow('Expected a number, not cell');
    expect(() => stack.pop()).toThrow('No more items');
  });

  it('reads lists of nested pairs, however long', () => {
    // Each pair adds a level of cells, so 400 stay below the 1024 levels that the writer allows.
    const items = Array.from({ length: 400 }, (_, i) => int(i));
    const [read] = parseStack(serializeStack([list(items)]));
    expect(new TupleReader([read!]).readLispList()).toEqual(items);
    // Built straight from objects, without cells, so no limit on nesting applies; the list is
    // walked in a loop.
    expect(new TupleReader([list(Array.from({ length: 100_000 }, () => NULL))]).readLispList()).toHaveLength(100_000);
    expect(new TupleReader([NULL]).readLispList()).toEqual([]);
    // The first pair is accepted and yields 1. The error comes from its second half, a number
    // where another pair or null must stand.
    expect(() => new TupleReader([tuple(int(1), int(2))]).readLispList()).toThrow('Expected a list');
  });
});
