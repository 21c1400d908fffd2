import type { Address } from '../address';
import { type Builder, beginCell } from '../cell/Builder';
import { Cell } from '../cell/Cell';
import type { Slice } from '../cell/Slice';

/** One entry of the virtual machine's stack. */
export type TupleItem =
  | { type: 'null' }
  | { type: 'int'; value: bigint }
  | { type: 'nan' }
  | { type: 'cell' | 'slice' | 'builder'; cell: Cell }
  | { type: 'tuple'; items: TupleItem[] };

/** A few cells can stand for any number of items, since equal tuples are one cell. */
const MAX_ITEMS = 65_536;
/** No cell is deeper, and each tuple takes a level at least. */
const MAX_NESTING = 1024;
const MAX_TUPLE = 255;

const TAG = { null: 0, smallInt: 1, int: 2, cell: 3, slice: 4, builder: 5, tuple: 7 } as const;
const NAN = 0x02ff;

/** Writes a stack, the deepest item first and the top last. */
export function serializeStack(items: readonly TupleItem[]): Cell {
  let below = Cell.EMPTY;
  for (const [i, item] of items.entries()) {
    const builder = beginCell();
    if (i === items.length - 1) builder.storeUint(items.length, 24);
    storeItem(builder.storeRef(below), item, 0);
    below = builder.endCell();
  }
  return items.length === 0 ? beginCell().storeUint(0, 24).endCell() : below;
}

/** Reads a stack, the deepest item first and the top last. */
export function parseStack(cell: Cell): TupleItem[] {
  const reader = new ItemReader();
  let slice = cell.beginParse();
  const items: TupleItem[] = [];
  for (let left = slice.loadUint(24); left > 0; left--) {
    const below = slice.loadRef();
    items.push(reader.read(slice));
    slice = below.beginParse();
  }
  reader.finish();
  return items.reverse();
}

/**
 * What a get-method left. A contract may leave what has no reading here, such as a continuation, and will do so again:
 * that counts as an empty stack, not as a failure that is worth another try.
 */
export function parseResult(cell: Cell): TupleItem[] {
  try {
    return parseStack(cell);
  } catch {
    return [];
  }
}

function storeItem(builder: Builder, item: TupleItem, nesting: number): void {
  if (nesting > MAX_NESTING) throw new Error('Too many nested tuples');
  switch (item.type) {
    case 'null':
      builder.storeUint(TAG.null, 8);
      return;
    case 'nan':
      builder.storeUint(NAN, 16);
      return;
    case 'int':
      if (BigInt.asIntN(64, item.value) === item.value) builder.storeUint(TAG.smallInt, 8).storeInt(item.value, 64);
      else builder.storeUint(TAG.int, 8).storeUint(0, 7).storeInt(item.value, 257);
      return;
    case 'cell':
    case 'builder':
      builder.storeUint(TAG[item.type], 8).storeRef(item.cell);
      return;
    case 'slice':
      builder.storeUint(TAG.slice, 8).storeRef(item.cell);
      builder.storeUint(0, 10).storeUint(item.cell.bitLength, 10).storeUint(0, 3).storeUint(item.cell.refs.length, 3);
      return;
    case 'tuple': {
      const { items } = item;
      if (items.length > MAX_TUPLE) throw new Error('Too many items in a tuple');
      builder.storeUint(TAG.tuple, 8).storeUint(items.length, 16);
      const cells: Cell[] = [];
      for (const inner of items) {
        const value = beginCell();
        storeItem(value, inner, nesting + 1);
        cells.push(value.endCell());
      }
      // Two references: to all items but the last, one within the other, and to the last.
      const last = cells.length > 1 ? cells.pop() : undefined;
      for (let i = 1; i < cells.length; i++) {
        cells[i] = beginCell()
          .storeRef(cells[i - 1]!)
          .storeRef(cells[i]!)
          .endCell();
      }
      for (const cell of [cells.at(-1), last]) if (cell) builder.storeRef(cell);
      return;
    }
    default:
      throw new Error(`Unsupported stack item type: ${(item as { type: string }).type}`);
  }
}

/** Reads items without recursion: the items of a tuple are noted and read later. */
class ItemReader {
  private readonly open: { cell: Cell; into: TupleItem[]; at: number }[] = [];
  private count = 0;

  read(slice: Slice): TupleItem {
    if (++this.count > MAX_ITEMS) throw new Error('Too many items on a stack');
    const tag = slice.loadUint(8);
    switch (tag) {
      case TAG.null:
        return { type: 'null' };
      case TAG.smallInt:
        return { type: 'int', value: slice.loadIntBig(64) };
      case TAG.int:
        if (slice.loadUint(7) === 0) return { type: 'int', value: slice.loadIntBig(257) };
        return { type: 'nan' };
      case TAG.cell:
        return { type: 'cell', cell: slice.loadRef() };
      case TAG.builder:
        return { type: 'builder', cell: slice.loadRef() };
      case TAG.slice:
        return { type: 'slice', cell: loadPart(slice) };
      case TAG.tuple:
        return { type: 'tuple', items: this.loadTuple(slice) };
      default:
        throw new Error(`Unsupported stack item 0x${tag.toString(16)}`);
    }
  }

  finish(): void {
    for (let next = this.open.pop(); next !== undefined; next = this.open.pop()) {
      next.into[next.at] = this.read(next.cell.beginParse());
    }
  }

  /** The reverse of what `storeItem` does to a tuple. */
  private loadTuple(slice: Slice): TupleItem[] {
    const length = slice.loadUint(16);
    if (length === 0) return [];
    let before = slice.loadRef();
    const backwards = length > 1 ? [slice.loadRef()] : [];
    for (let left = length - 1; left > 1; left--) {
      const pair = before.beginParse();
      before = pair.loadRef();
      backwards.push(pair.loadRef());
    }
    backwards.push(before);

    const items = new Array<TupleItem>(length);
    for (const [i, cell] of backwards.entries()) this.open.push({ cell, into: items, at: length - 1 - i });
    return items;
  }
}

function loadPart(slice: Slice): Cell {
  const cell = slice.loadRef();
  const [fromBit, toBit] = [slice.loadUint(10), slice.loadUint(10)];
  const [fromRef, toRef] = [slice.loadUint(3), slice.loadUint(3)];
  if (fromBit > toBit || toBit > cell.bitLength || fromRef > toRef || toRef > cell.refs.length) {
    throw new Error('A slice reaches beyond its cell');
  }
  return toBit - fromBit === cell.bitLength && toRef - fromRef === cell.refs.length
    ? cell
    : cell.part(fromBit, toBit, fromRef, toRef);
}

/** Hands out the items of a stack or a tuple from the first on. */
export class TupleReader {
  private readonly items: TupleItem[];

  constructor(items: readonly TupleItem[]) {
    this.items = items.slice().reverse();
  }

  get remaining(): number {
    return this.items.length;
  }

  peek(): TupleItem {
    const item = this.items.at(-1);
    if (item === undefined) throw new Error('No more items on the stack');
    return item;
  }

  pop(): TupleItem {
    const item = this.peek();
    this.items.pop();
    return item;
  }

  skip(count = 1): this {
    for (let i = 0; i < count; i++) this.pop();
    return this;
  }

  readBigNumber(): bigint {
    const item = this.pop();
    if (item.type !== 'int') throw mismatch('a number', item);
    return item.value;
  }

  readNumber(): number {
    const value = Number(this.readBigNumber());
    if (!Number.isSafeInteger(value)) throw new Error('The number is too large');
    return value;
  }

  readBoolean(): boolean {
    return this.readBigNumber() !== 0n;
  }

  readAddress(): Address {
    return this.readCell().beginParse().loadAddress();
  }

  /** Null for null and for the address "none". */
  readAddressOpt(): Address | null {
    return this.readCellOpt()?.beginParse().loadMaybeAddress() ?? null;
  }

  readCell(): Cell {
    const item = this.pop();
    if (item.type !== 'cell' && item.type !== 'slice' && item.type !== 'builder') throw mismatch('a cell', item);
    return item.cell;
  }

  readCellOpt(): Cell | null {
    return this.isNull() ? null : this.readCell();
  }

  readTuple(): TupleReader {
    const item = this.pop();
    if (item.type !== 'tuple') throw mismatch('a tuple', item);
    return new TupleReader(item.items);
  }

  readTupleOpt(): TupleReader | null {
    return this.isNull() ? null : this.readTuple();
  }

  /** A list built of nested pairs: each holds an item and the rest of the list, which ends with null. */
  readLispList(): TupleItem[] {
    const list: TupleItem[] = [];
    let rest = this.pop();
    while (rest.type !== 'null') {
      const [item, next] = rest.type === 'tuple' && rest.items.length === 2 ? rest.items : [];
      if (item === undefined || next === undefined) throw mismatch('a list', rest);
      list.push(item);
      rest = next;
    }
    return list;
  }

  /** Takes the next item when it is null. */
  private isNull(): boolean {
    const isNull = this.peek().type === 'null';
    if (isNull) this.pop();
    return isNull;
  }
}

const mismatch = (expected: string, item: TupleItem): Error => new Error(`Expected ${expected}, not ${item.type}`);
