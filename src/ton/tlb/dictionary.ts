import { type Builder, beginCell } from '../cell/Builder';
import { copyBits, readNumber } from '../cell/bits';
import { Cell } from '../cell/Cell';
import type { Slice } from '../cell/Slice';
import type { Codec, FixedCodec } from './codecs';

/** A few cells can stand for any number of entries, since equal branches are one cell. */
const MAX_ENTRIES = 65_536;

interface Entry<V> {
  key: Uint8Array;
  value: V;
}

interface Options {
  /** Take a dictionary out of a proof: entries in pruned branches are left out, and it cannot be changed. */
  partial?: boolean;
  /** Reading all entries raises when there are more than this. */
  limit?: number;
}

/**
 * A dictionary of the chain (Hashmap, HashmapE), in ascending order of the keys' bits.
 *
 * One that was read stays a cell until more than single entries are asked for, and is written back as that cell.
 */
export class Dictionary<K, V> implements Iterable<[K, V]> {
  /** By the text of the key's bytes. Null until the whole dictionary is needed. */
  private entries: Map<string, Entry<V>> | null;
  private isSorted = true;

  constructor(
    private readonly key: FixedCodec<K>,
    private readonly value: Codec<V>,
    /** Null once an entry has changed. */
    private root: Cell | null = null,
    private readonly options: Options = {},
  ) {
    this.entries = root === null ? new Map() : null;
  }

  /** Reads a presence bit and the reference to the root. */
  static load<K, V>(slice: Slice, key: FixedCodec<K>, value: Codec<V>, options?: Options): Dictionary<K, V> {
    return new Dictionary(key, value, slice.loadMaybeRef(), options);
  }

  /** Reads a dictionary that stands in the slice itself and has at least one entry. */
  static loadDirect<K, V>(slice: Slice, key: FixedCodec<K>, value: Codec<V>, options?: Options): Dictionary<K, V> {
    const whole = slice.clone();
    if (loadLabel(slice, new Uint8Array(128), 0, key.bits) === key.bits) value.load(slice);
    else for (let i = 0; i < 2; i++) slice.loadRef();

    const bits = whole.remainingBits - slice.remainingBits;
    const root = beginCell().storeBits(whole.loadBits(bits), 0, bits);
    while (whole.remainingRefs > slice.remainingRefs) root.storeRef(whole.loadRef());
    return new Dictionary(key, value, root.endCell(), options);
  }

  /** The number of entries. Reads the whole dictionary. */
  get size(): number {
    return this.all().size;
  }

  get isEmpty(): boolean {
    return this.root === null && this.all().size === 0;
  }

  get(key: K): V | undefined {
    const bytes = this.keyBytes(key);
    if (this.entries !== null) return this.entries.get(textOf(bytes))?.value;
    const slice = find(this.root!, bytes, this.key.bits);
    return slice === null ? undefined : this.value.load(slice);
  }

  has(key: K): boolean {
    const bytes = this.keyBytes(key);
    return this.entries !== null ? this.entries.has(textOf(bytes)) : find(this.root!, bytes, this.key.bits) !== null;
  }

  set(key: K, value: V): this {
    const bytes = this.keyBytes(key);
    const entries = this.change();
    const text = textOf(bytes);
    if (!entries.has(text)) this.isSorted = false;
    entries.set(text, { key: bytes, value });
    return this;
  }

  delete(key: K): boolean {
    const text = textOf(this.keyBytes(key));
    return this.change().delete(text);
  }

  *[Symbol.iterator](): IterableIterator<[K, V]> {
    for (const { key, value } of this.sorted()) {
      yield [this.key.load(new Cell('ordinary', key, 0, this.key.bits, []).beginParse()), value];
    }
  }

  keys(): K[] {
    return Array.from(this, ([key]) => key);
  }

  values(): V[] {
    return this.sorted().map(({ value }) => value);
  }

  /** The root, or null for an empty dictionary. */
  toCell(): Cell | null {
    if (this.root === null) {
      const entries = this.sorted();
      if (entries.length === 0) return null;
      this.root = writeEdge(entries, 0, entries.length, 0, this.key.bits, this.value);
    }
    return this.root;
  }

  /** Writes a presence bit and the reference to the root. */
  store(builder: Builder): void {
    builder.storeMaybeRef(this.toCell());
  }

  /** Writes the dictionary into the cell itself. It must have an entry. */
  storeDirect(builder: Builder): void {
    const root = this.toCell();
    if (root === null) throw new Error('An empty dictionary has no cell');
    builder.storeSlice(root.beginParse());
  }

  private keyBytes(key: K): Uint8Array {
    const builder = beginCell();
    this.key.store(key, builder);
    if (builder.bits !== this.key.bits) throw new Error(`The key must have ${this.key.bits} bits`);
    return builder.endCell().beginParse().loadBits(this.key.bits);
  }

  private all(): Map<string, Entry<V>> {
    this.entries ??= readAll(this.root!, this.key.bits, this.value, this.options);
    return this.entries;
  }

  private change(): Map<string, Entry<V>> {
    if (this.options.partial) throw new Error('A part of a dictionary cannot be changed');
    const entries = this.all();
    this.root = null;
    return entries;
  }

  private sorted(): Entry<V>[] {
    const entries = this.all();
    if (!this.isSorted) {
      this.entries = new Map([...entries].sort(([a], [b]) => (a < b ? -1 : 1)));
      this.isSorted = true;
    }
    return [...this.entries!.values()];
  }
}

const textOf = (bytes: Uint8Array): string => String.fromCharCode.apply(null, bytes as unknown as number[]);

const ZEROS = new Uint8Array(128);
const ONES = new Uint8Array(128).fill(255);

/** The number of bits that hold a label's length when `left` bits of the key are still open. */
const lengthBits = (left: number): number => 32 - Math.clz32(left);

/** Reads an edge's label into the key from bit `at` on, where all bits are zero. Returns where the key goes on. */
function loadLabel(slice: Slice, key: Uint8Array, at: number, keyBits: number): number {
  const isShort = !slice.loadBit();
  const isRepeated = !isShort && slice.loadBit();
  const repeated = isRepeated && slice.loadBit();
  let length = 0;
  if (isShort) while (slice.loadBit()) length++;
  else length = slice.loadUint(lengthBits(keyBits - at));

  if (length > keyBits - at) throw new Error('A label is longer than the key');
  if (!isRepeated) slice.copyTo(key, at, length);
  else if (repeated) copyBits(ONES, 0, key, at, length);
  return at + length;
}

/** Writes the shortest of the three forms of a label; others hash the same entries to the same root. */
function storeLabel(builder: Builder, key: Uint8Array, at: number, length: number, left: number): void {
  const size = lengthBits(left);
  const repeated = readNumber(key, at, length > 0 ? 1 : 0);
  if (length > 1 && size < 2 * length - 1 && firstDifference(key, repeated ? ONES : ZEROS, at) >= at + length) {
    builder.storeUint(6 + repeated, 3).storeUint(length, size);
  } else if (size < length) {
    builder.storeUint(2, 2).storeUint(length, size).storeBits(key, at, length);
  } else {
    builder.storeUint(2 ** (length + 1) - 2, length + 2).storeBits(key, at, length);
  }
}

/** Position of the first differing bit, from bit `at` on. */
function firstDifference(a: Uint8Array, b: Uint8Array, at: number): number {
  let i = at >>> 3;
  let difference = (a[i]! ^ b[i]!) & (0xff >> (at & 7));
  while (difference === 0 && ++i < a.length) difference = a[i]! ^ b[i]!;
  return i * 8 + Math.clz32(difference) - 24;
}

/** Follows one key from the root. Gives the slice at its value, or null when there is none. */
function find(root: Cell, key: Uint8Array, keyBits: number): Slice | null {
  const path = new Uint8Array(key.length + 1);
  let slice = root.beginParse();
  let at = 0;
  while (true) {
    const end = loadLabel(slice, path, at, keyBits);
    if (firstDifference(key, path, at) < end) return null;
    if (end === keyBits) return slice;
    const left = slice.loadRef();
    const isRight = readNumber(key, end, 1) === 1;
    slice = (isRight ? slice.loadRef() : left).beginParse();
    copyBits(key, end, path, end, 1);
    at = end + 1;
  }
}

function readAll<V>(root: Cell, keyBits: number, value: Codec<V>, options: Options): Map<string, Entry<V>> {
  const { partial, limit = MAX_ENTRIES } = options;
  const entries = new Map<string, Entry<V>>();
  const key = new Uint8Array((keyBits + 7) >>> 3);
  let leaves = 0;
  // Never deeper than the key has bits.
  const read = (cell: Cell, at: number): void => {
    if (leaves >= limit) throw new Error('Too many entries in a dictionary');
    if (partial && cell.kind === 'pruned') {
      leaves++;
      return;
    }
    const slice = cell.beginParse();
    const end = loadLabel(slice, key, at, keyBits);
    if (end === keyBits) {
      leaves++;
      const own = key.slice();
      entries.set(textOf(own), { key: own, value: value.load(slice) });
      return;
    }
    const left = slice.loadRef();
    const right = slice.loadRef();
    read(left, end + 1);
    clearFrom(key, end);
    copyBits(ONES, 0, key, end, 1);
    read(right, end + 1);
    clearFrom(key, end);
  };
  read(root, 0);
  return entries;
}

function clearFrom(key: Uint8Array, at: number): void {
  key[at >>> 3]! &= 0xff00 >> (at & 7);
  key.fill(0, (at >>> 3) + 1);
}

/** Writes the sorted entries between two indexes, which agree in their keys' first `at` bits. */
function writeEdge<V>(
  entries: readonly Entry<V>[],
  from: number,
  to: number,
  at: number,
  keyBits: number,
  value: Codec<V>,
): Cell {
  const { key, value: first } = entries[from]!;
  const isLeaf = to - from === 1;
  const end = isLeaf ? keyBits : firstDifference(key, entries[to - 1]!.key, at);
  const builder = beginCell();
  storeLabel(builder, key, at, end - at, keyBits - at);
  if (isLeaf) {
    value.store(first, builder);
  } else {
    const middle = firstWithBit(entries, from, to, end);
    builder.storeRef(writeEdge(entries, from, middle, end + 1, keyBits, value));
    builder.storeRef(writeEdge(entries, middle, to, end + 1, keyBits, value));
  }
  return builder.endCell();
}

function firstWithBit(entries: readonly Entry<unknown>[], from: number, to: number, bit: number): number {
  let low = from;
  let high = to;
  while (low < high) {
    const middle = (low + high) >>> 1;
    if (readNumber(entries[middle]!.key, bit, 1) === 1) high = middle;
    else low = middle + 1;
  }
  return low;
}
