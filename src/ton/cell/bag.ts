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
  if (input.length < 6) throw new Error('Bag of cells ends too early');
  if (readUint(input, 0, 4) !== MAGIC) throw new Error('Not a bag of cells');
  const flags = input[4]!;
  const refSize = flags & 7;
  const offsetSize = input[5]!;
  if (refSize < 1 || refSize > 4 || offsetSize < 1 || offsetSize > 8) throw new Error('Invalid bag of cells');
  const rootsAt = 6 + 3 * refSize + offsetSize;
  if (input.length < rootsAt) throw new Error('Bag of cells ends too early');
  const cellCount = readUint(input, 6, refSize);
  const rootCount = readUint(input, 6 + refSize, refSize);
  const absentCount = readUint(input, 6 + 2 * refSize, refSize);
  const dataSize = readUint(input, 6 + 3 * refSize, offsetSize);
  const indexSize = (flags & HAS_INDEX) === 0 ? 0 : cellCount * offsetSize;
  const crcSize = (flags & HAS_CRC) === 0 ? 0 : 4;
  const dataAt = rootsAt + rootCount * refSize + indexSize;
  const size = dataAt + dataSize + crcSize;
  if (size > input.length) throw new Error('Bag of cells ends too early');
  if (size < input.length || absentCount !== 0 || cellCount * 2 > dataSize || rootCount < 1 || rootCount > cellCount) {
    throw new Error('Invalid bag of cells');
  }
  if (crcSize > 0) {
    const end = size - 4;
    const stored = input[end]! | (input[end + 1]! << 8) | (input[end + 2]! << 16) | (input[end + 3]! << 24);
    if (stored !== crc32c(input, end)) throw new Error('Wrong checksum of a bag of cells');
  }

  // A copy: the cells keep it, and the caller may write to the input later. A Buffer's `slice` makes none.
  const data = new Uint8Array(input.subarray(dataAt, dataAt + dataSize));
  const starts = locateCells(data, cellCount, refSize);
  const cells = new Array<Cell>(cellCount);
  for (let i = cellCount - 1; i >= 0; i--) cells[i] = readCell(data, starts[i]!, i, cells, refSize, makeCell);

  const roots: Cell[] = [];
  for (let i = 0; i < rootCount; i++) {
    const root = cells[readUint(input, rootsAt + i * refSize, refSize)];
    if (root === undefined) throw new Error('Invalid bag of cells');
    roots.push(root);
  }
  return roots;
}

function readUint(bytes: Uint8Array, at: number, size: number): number {
  let value = 0;
  for (let i = at; i < at + size; i++) value = value * 256 + bytes[i]!;
  return value;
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
    const ref = readUint(data, at, refSize);
    at += refSize;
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
  writeUint(bag, 0, MAGIC, 4);
  bag[4] = (hasCrc ? HAS_CRC : 0) | refSize;
  bag[5] = offsetSize;
  let at = writeUint(bag, 6, cells.length, refSize);
  at = writeUint(bag, at, roots.length, refSize) + refSize; // no absent cells
  at = writeUint(bag, at, dataSize, offsetSize);
  for (const root of roots) at = writeUint(bag, at, cells.length - 1 - list.find(root), refSize);
  for (let i = cells.length - 1; i >= 0; i--) {
    const cell = cells[i]!;
    const { refs, bitLength } = cell;
    bag[at++] = refs.length + (cell.isExotic ? 8 : 0) + 32 * cell.levelMask;
    bag[at++] = (bitLength >>> 3) + ((bitLength + 7) >>> 3);
    at += copyClosed(cell.bytes, cell.start, bitLength, bag, at);
    for (let k = 0; k < refs.length; k++) at = writeUint(bag, at, cells.length - 1 - list.find(refs[k]!), refSize);
  }
  if (!hasCrc) return bag;

  const crc = crc32c(bag, at);
  for (let shift = 0; shift < 32; shift += 8) bag[at++] = crc >>> shift;
  return bag;
}

/** Returns the position after the number. */
function writeUint(bytes: Uint8Array, at: number, value: number, size: number): number {
  let rest = value;
  for (let i = at + size - 1; i >= at; i--) {
    bytes[i] = rest;
    rest = Math.floor(rest / 256);
  }
  return at + size;
}

/**
 * Lists each cell after those that it refers to, and visits references from last to first. Others write this order
 * turned round, so equal trees give equal bags.
 */
function arrange(roots: readonly Cell[]): CellList {
  const list = new CellList();
  const path: { cell: Cell | null; refs: readonly Cell[]; left: number }[] = [
    { cell: null, refs: roots, left: roots.length },
  ];
  while (true) {
    const step = path[path.length - 1]!;
    if (step.left > 0) {
      const cell = step.refs[--step.left]!;
      if (list.find(cell) < 0) path.push({ cell, refs: cell.refs, left: cell.refs.length });
    } else if (step.cell === null) {
      return list;
    } else {
      list.add(step.cell);
      path.pop();
    }
  }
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
const byteSize = (value: number): number => (value < 256 ? 1 : 1 + byteSize(value / 256));
