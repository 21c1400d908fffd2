import { copyClosed } from './bits';
import type { Cell, CellKind } from './Cell';
import { crc32c } from './crc32c';
import { exoticKind } from './exotic';

const MAGIC = 0xb5ee9c72;
const HAS_INDEX = 0x80;
const HAS_CRC = 0x40;

type MakeCell = (kind: CellKind, bytes: Uint8Array, start: number, bitLength: number, refs: Cell[]) => Cell;

/**
 * Reads the roots of a bag of cells. What is allocated follows the length of the input, never the counts that it
 * claims. An index and stored hashes are skipped: offsets and hashes are computed anew.
 */
export function parseBag(input: Uint8Array, makeCell: MakeCell): Cell[] {
  let at = 0;
  const readUint = (size: number): number => {
    if (at + size > input.length) throw new Error('Bag of cells ends too early');
    let value = 0;
    for (const end = at + size; at < end; at++) value = value * 256 + input[at]!;
    return value;
  };

  if (readUint(4) !== MAGIC) throw new Error('Not a bag of cells');
  const flags = readUint(1);
  const refSize = flags & 7;
  const offsetSize = readUint(1);
  if (refSize < 1 || refSize > 4 || offsetSize < 1 || offsetSize > 8) throw new Error('Invalid bag of cells');
  const cellCount = readUint(refSize);
  const rootCount = readUint(refSize);
  const absentCount = readUint(refSize);
  const dataSize = readUint(offsetSize);
  const indexSize = (flags & HAS_INDEX) === 0 ? 0 : cellCount * offsetSize;
  const crcSize = (flags & HAS_CRC) === 0 ? 0 : 4;
  const size = at + rootCount * refSize + indexSize + dataSize + crcSize;
  if (size > input.length) throw new Error('Bag of cells ends too early');
  if (size < input.length || absentCount !== 0 || cellCount * 2 > dataSize || rootCount < 1 || rootCount > cellCount) {
    throw new Error('Invalid bag of cells');
  }

  const roots = Array.from({ length: rootCount }, () => readUint(refSize));
  at += indexSize;
  // A copy: the cells keep it, and the caller may write to the input later.
  const data = input.slice(at, at + dataSize);
  if (crcSize > 0) {
    const end = input.length - 4;
    const stored = input[end]! | (input[end + 1]! << 8) | (input[end + 2]! << 16) | (input[end + 3]! << 24);
    if (stored !== crc32c(input, end)) throw new Error('Wrong checksum of a bag of cells');
  }

  const starts = locateCells(data, cellCount, refSize);
  const cells = new Array<Cell>(cellCount);
  for (let i = cellCount - 1; i >= 0; i--) cells[i] = readCell(data, starts[i]!, i, cells, refSize, makeCell);
  return roots.map((root) => {
    if (root >= cellCount) throw new Error('Invalid bag of cells');
    return cells[root]!;
  });
}

function locateCells(data: Uint8Array, count: number, refSize: number): Uint32Array {
  const starts = new Uint32Array(count);
  let at = 0;
  for (let i = 0; i < count; i++) {
    starts[i] = at;
    if (at + 2 > data.length) throw new Error('Invalid bag of cells');
    const refs = data[at]! & 7;
    if (refs > 4) throw new Error('Invalid bag of cells');
    at += 2 + storedHashesSize(data[at]!) + ((data[at + 1]! + 1) >> 1) + refs * refSize;
  }
  if (at !== data.length) throw new Error('Invalid bag of cells');
  return starts;
}

function storedHashesSize(descriptor: number): number {
  if ((descriptor & 16) === 0) return 0;
  const mask = descriptor >> 5;
  return 34 * (1 + (mask & 1) + ((mask >> 1) & 1) + (mask >> 2));
}

function readCell(
  data: Uint8Array,
  from: number,
  index: number,
  cells: readonly Cell[],
  refSize: number,
  makeCell: MakeCell,
): Cell {
  const descriptor = data[from]!;
  const halves = data[from + 1]!;
  const start = from + 2 + storedHashesSize(descriptor);
  let at = start + ((halves + 1) >> 1);

  let bits = halves * 4;
  if ((halves & 1) !== 0) {
    // The last byte holds the end of the data, a closing one bit and zeros.
    const last = data[at - 1]!;
    if ((last & 0x7f) === 0) throw new Error('Invalid end of a cell');
    const closing = last & -last;
    data[at - 1] = last ^ closing;
    bits = (halves - 1) * 4 + Math.clz32(closing) - 24;
  }

  const refs = new Array<Cell>(descriptor & 7);
  for (let i = 0; i < refs.length; i++) {
    let ref = 0;
    for (const end = at + refSize; at < end; at++) ref = ref * 256 + data[at]!;
    if (ref <= index || ref >= cells.length) throw new Error('A cell refers to itself, backwards or out of the bag');
    refs[i] = cells[ref]!;
  }
  return makeCell((descriptor & 8) === 0 ? 'ordinary' : exoticKind(data, start, bits), data, start, bits, refs);
}

/** Writes a bag of cells without index. Equal cells are written once. */
export function serializeBag(roots: readonly Cell[], hasCrc: boolean): Uint8Array {
  const list = arrange(roots);
  const { cells } = list;
  const refSize = byteSize(cells.length);
  let dataSize = 0;
  for (const cell of cells) dataSize += 2 + ((cell.bitLength + 7) >>> 3) + cell.refs.length * refSize;
  const offsetSize = byteSize(dataSize);

  const bag = new Uint8Array(6 + refSize * (3 + roots.length) + offsetSize + dataSize + (hasCrc ? 4 : 0));
  let at = 0;
  const writeUint = (value: number, size: number): void => {
    let rest = value;
    for (let i = at + size - 1; i >= at; i--) {
      bag[i] = rest;
      rest = Math.floor(rest / 256);
    }
    at += size;
  };

  writeUint(MAGIC, 4);
  writeUint((hasCrc ? HAS_CRC : 0) | refSize, 1);
  writeUint(offsetSize, 1);
  writeUint(cells.length, refSize);
  writeUint(roots.length, refSize);
  writeUint(0, refSize);
  writeUint(dataSize, offsetSize);
  for (const root of roots) writeUint(cells.length - 1 - list.find(root), refSize);
  for (let i = cells.length - 1; i >= 0; i--) {
    const cell = cells[i]!;
    const { refs, bitLength } = cell;
    bag[at++] = refs.length + (cell.isExotic ? 8 : 0) + 32 * cell.levelMask;
    bag[at++] = (bitLength >>> 3) + ((bitLength + 7) >>> 3);
    at += copyClosed(cell.bytes, cell.start, bitLength, bag, at);
    for (let k = 0; k < refs.length; k++) writeUint(cells.length - 1 - list.find(refs[k]!), refSize);
  }
  if (!hasCrc) return bag;

  const crc = crc32c(bag, at);
  for (let shift = 0; shift < 32; shift += 8) bag[at++] = crc >>> shift;
  return bag;
}

/**
 * Lists each cell after those that it refers to, and visits references from last to first. Others write this order
 * turned round, so equal trees give equal bags.
 */
function arrange(roots: readonly Cell[]): CellList {
  const list = new CellList();
  const path: { cell: Cell; refsLeft: number }[] = [];
  const visit = (cell: Cell) => {
    if (list.find(cell) < 0) path.push({ cell, refsLeft: cell.refs.length });
  };
  for (let i = roots.length - 1; i >= 0; i--) {
    visit(roots[i]!);
    while (path.length > 0) {
      const step = path[path.length - 1]!;
      if (step.refsLeft > 0) {
        visit(step.cell.refs[--step.refsLeft]!);
      } else {
        list.add(step.cell);
        path.pop();
      }
    }
  }
  return list;
}

/** Cells by their content. */
class CellList {
  readonly cells: Cell[] = [];
  /** By the beginning of the hash, or the next free number after it. */
  private readonly places = new Map<number, number>();

  /** The place of the cell or of an equal one, or -1. */
  find(cell: Cell): number {
    for (let key = cell.hashStart(); ; key++) {
      const place = this.places.get(key);
      if (place === undefined) return -1;
      if (this.cells[place]!.equals(cell)) return place;
    }
  }

  add(cell: Cell): void {
    let key = cell.hashStart();
    while (this.places.has(key)) key++;
    this.places.set(key, this.cells.length);
    this.cells.push(cell);
  }
}

/** How many bytes hold the number. */
function byteSize(value: number): number {
  let size = 1;
  while (value >= 256 ** size) size++;
  return size;
}
