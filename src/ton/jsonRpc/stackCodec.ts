import { fromBase64 } from '../bytes';
import { readBoc } from '../cell/boc';
import type { Cell } from '../cell/Cell';
import { type TupleItem, TupleReader } from '../tlb/stack';

/** What the elements of a tuple or list are read as. */
export type StackEntry = bigint | Cell | StackEntry[];

/** Arguments of "runGetMethod". */
export function serializeStack(items: TupleItem[]): [string, string][] {
  return items.map((item) => {
    switch (item.type) {
      case 'int':
        return ['num', item.value.toString()];
      case 'cell':
        return ['tvm.Cell', item.cell.toBase64()];
      case 'slice':
        return ['tvm.Slice', item.cell.toBase64()];
      case 'builder':
        return ['tvm.Builder', item.cell.toBase64()];
      default:
        throw new Error(`Unsupported stack item type: ${item.type}`);
    }
  });
}

export function parseStack(stack: unknown[]): TupleReader {
  return new TupleReader(stack.map(parseStackItem));
}

export function parseStackItem(item: unknown): TupleItem {
  // Anything but an array leaves the kind undefined, and so ends in the error below.
  const [kind, value] = Array.isArray(item) ? item : [];
  switch (kind) {
    case 'num':
      return { type: 'int', value: parseNumber(String(value)) };
    case 'null':
      return { type: 'null' };
    case 'cell':
    case 'slice':
    case 'builder':
      return { type: kind, cell: firstRoot(field(value, 'bytes')) };
    case 'tuple':
    case 'list': {
      const entries = elements(value);
      // Elements come without stack types, so a reader hands them out as plain values.
      return entries.length === 0
        ? { type: 'null' }
        : { type: 'tuple', items: entries.map(parseStackEntry) as unknown as TupleItem[] };
    }
    default:
      throw new Error(`Unsupported stack item type: ${kind}`);
  }
}

/** Reads lists without recursion: a long one comes as pairs within pairs. */
export function parseStackEntry(root: unknown): StackEntry {
  const result: StackEntry[] = [];
  const open: { entries: unknown[]; into: StackEntry[] }[] = [{ entries: [root], into: result }];
  // The loop also visits what is pushed to "open" while it runs, so the array serves as a queue
  // and nesting costs no call stack.
  for (const { entries, into } of open) {
    for (const entry of entries.map(unwrap)) {
      const type = field(entry, '@type');
      if (type === 'tvm.list' || type === 'tvm.tuple') {
        const items: StackEntry[] = [];
        // The still empty array takes its place among its siblings now and is filled on a later
        // round. For [7, [8]], the result is [7, []] until the inner entries have their turn.
        into.push(items);
        open.push({ entries: elements(entry), into: items });
      } else if (type === 'tvm.cell' || type === 'tvm.slice') {
        into.push(firstRoot(field(entry, 'bytes')));
      } else if (type === 'tvm.numberDecimal') {
        into.push(BigInt(String(field(entry, 'number'))));
      } else {
        throw new Error(`Unsupported item type: ${type}`);
      }
    }
  }
  // The first round holds just the root, which either added one value or threw.
  return result[0]!;
}

/** Where an entry of each type holds its value. */
const wrappers = new Map<unknown, string>([
  ['tvm.stackEntryCell', 'cell'],
  ['tvm.stackEntrySlice', 'slice'],
  ['tvm.stackEntryTuple', 'tuple'],
  ['tvm.stackEntryList', 'list'],
  ['tvm.stackEntryNumber', 'number'],
]);

function unwrap(entry: unknown): unknown {
  const name = wrappers.get(field(entry, '@type'));
  // Entries without a wrapper pass unchanged, so both forms may be mixed.
  return name === undefined ? entry : field(entry, name);
}

/** Decimal, or hexadecimal after "0x", with an optional "-" in front. */
function parseNumber(text: string): bigint {
  // BigInt reads "0xff" but throws on "-0x10", so the sign is taken off first: -(16n).
  return text.startsWith('-') ? -BigInt(text.slice(1)) : BigInt(text);
}

function firstRoot(boc: unknown): Cell {
  const [root] = readBoc(fromBase64(String(boc)));
  if (!root) {
    throw new Error('Bag of cells without a root');
  }
  return root;
}

/**
 * Undefined instead of an exception for anything that isn't an object, so that callers fail with
 * their own message.
 */
function field(value: unknown, name: string): unknown {
  return typeof value === 'object' && value !== null ? (value as Record<string, unknown>)[name] : undefined;
}

function elements(value: unknown): unknown[] {
  const list = field(value, 'elements');
  if (!Array.isArray(list)) {
    throw new Error('Stack tuple without elements');
  }
  return list;
}
