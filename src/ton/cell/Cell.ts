import { sha256 } from '@noble/hashes/sha2.js';
import { equalBytes, fromBase64, toBase64 } from '../bytes';
import { parseBag, serializeBag } from './bag';
import { copyBits, copyClosed } from './bits';
import { checkExotic, countBits, type ExoticKind } from './exotic';
import { Slice } from './Slice';

export type CellKind = 'ordinary' | ExoticKind;

export const MAX_BITS = 1023;
export const MAX_REFS = 4;
const MAX_DEPTH = 1024;
const MAX_LEVEL = 3;

/** Up to 1023 bits and four references. It never changes, so its hashes are computed once, when first asked for. */
export class Cell {
  static readonly EMPTY: Cell = new Cell('ordinary', new Uint8Array(0), 0, 0, []);

  /** Bit n is set when a pruned branch below reaches level n + 1. */
  readonly levelMask: number;
  /** One number when it is the same at every level, as in all cells without pruned branches. */
  private readonly depths: number | readonly number[];
  /** The hash of each significant level, lowest first; of a pruned branch only the highest. */
  private hashes: Uint8Array | null = null;

  /**
   * Takes the arrays over: nobody may write to them afterwards. Use `beginCell()` to build a cell.
   *
   * @param bytes - holds the data from byte `start` on, with zeros after the last bit of the last byte
   */
  constructor(
    readonly kind: CellKind,
    readonly bytes: Uint8Array,
    readonly start: number,
    readonly bitLength: number,
    readonly refs: readonly Cell[],
  ) {
    let mask = 0;
    let depth = 0;
    for (let i = 0; i < refs.length; i++) {
      const ref = refs[i]!;
      mask |= ref.levelMask;
      if (typeof ref.depths === 'number' && ref.depths >= depth) depth = ref.depths + 1;
    }

    if (kind !== 'ordinary') mask = checkExotic(this, mask);
    this.levelMask = mask;
    if (mask === 0) {
      this.depths = kind === 'ordinary' ? depth : this.measureDepth(0);
    } else {
      this.depths = [0, 1, 2, 3].map((level) => this.measureDepth(level));
    }
    if (Math.max(this.depth(0), this.depth()) > MAX_DEPTH) throw new Error('Cell is too deep');
  }

  get isExotic(): boolean {
    return this.kind !== 'ordinary';
  }

  /** 0 unless pruned branches below belong to a proof that is not part of this tree. */
  level(): number {
    return 32 - Math.clz32(this.levelMask);
  }

  /** The representation hash, or with a level the hash of the cell seen from there: at 0 the whole tree's. */
  hash(level = MAX_LEVEL): Uint8Array {
    const hash = new Uint8Array(32);
    this.copyHash(level, hash, 0);
    return hash;
  }

  /** The first 30 bits of the hash: a key that takes no copy. */
  hashStart(): number {
    if (this.hashes === null) this.computeHashes();
    const hashes = this.hashes!;
    const at = hashes.length - 32;
    return (hashes[at]! << 22) | (hashes[at + 1]! << 14) | (hashes[at + 2]! << 6) | (hashes[at + 3]! >> 2);
  }

  depth(level = MAX_LEVEL): number {
    return typeof this.depths === 'number' ? this.depths : this.depths[Math.min(level, MAX_LEVEL)]!;
  }

  equals(other: Cell): boolean {
    return this === other || equalBytes(this.hash(), other.hash());
  }

  /** An exotic cell holds no data of its own, so reading one must be asked for. */
  beginParse(allowExotic = false): Slice {
    if (this.kind !== 'ordinary' && !allowExotic) throw new Error(`Cannot read a cell of kind ${this.kind} as data`);
    return new Slice(this);
  }

  /** An ordinary cell of some of this one's bits and references. */
  part(fromBit: number, toBit: number, fromRef: number, toRef: number): Cell {
    const bytes = new Uint8Array((toBit - fromBit + 7) >>> 3);
    copyBits(this.bytes, this.start * 8 + fromBit, bytes, 0, toBit - fromBit);
    return new Cell('ordinary', bytes, 0, toBit - fromBit, this.refs.slice(fromRef, toRef));
  }

  /** A bag of cells without index and with a CRC-32C. */
  toBoc(): Uint8Array {
    return serializeBag([this], true);
  }

  toBase64(): string {
    return toBase64(this.toBoc());
  }

  /** Reads a bag with exactly one root. */
  static fromBoc(bytes: Uint8Array): Cell {
    const roots = parseBag(bytes, makeCell);
    if (roots.length !== 1) throw new Error(`Expected a bag with one root, not ${roots.length}`);
    return roots[0]!;
  }

  static fromBase64(text: string): Cell {
    return Cell.fromBoc(fromBase64(text));
  }

  private measureDepth(level: number): number {
    if (this.kind === 'pruned') {
      const index = countBits(this.levelMask & ((1 << level) - 1));
      const count = countBits(this.levelMask);
      if (index === count) return 0;
      const at = this.start + 2 + 32 * count + 2 * index;
      return this.bytes[at]! * 256 + this.bytes[at + 1]!;
    }
    return this.refs.reduce((depth, ref) => Math.max(depth, ref.depth(level + this.levelShift()) + 1), 0);
  }

  /** Merkle cells end one level: what is pruned at level n + 1 below them is pruned at level n above. */
  private levelShift(): number {
    return this.kind === 'merkleProof' || this.kind === 'merkleUpdate' ? 1 : 0;
  }

  private copyHash(level: number, into: Uint8Array, at: number): void {
    const index = countBits(this.levelMask & ((1 << level) - 1));
    if (this.kind === 'pruned' && index < countBits(this.levelMask)) {
      const from = this.start + 2 + 32 * index;
      for (let i = 0; i < 32; i++) into[at + i] = this.bytes[from + i]!;
      return;
    }
    if (this.hashes === null) this.computeHashes();
    const from = this.kind === 'pruned' ? 0 : 32 * index;
    for (let i = 0; i < 32; i++) into[at + i] = this.hashes![from + i]!;
  }

  /** Hashes the cells below first, without recursion. */
  private computeHashes(): void {
    const path: Cell[] = [this];
    while (path.length > 0) {
      const cell = path[path.length - 1]!;
      const length = path.length;
      for (const ref of cell.refs) if (ref.hashes === null) path.push(ref);
      if (path.length > length) continue;
      cell.hashes ??= cell.digest();
      path.pop();
    }
  }

  private digest(): Uint8Array {
    if (this.kind === 'pruned') return this.digestAt(MAX_LEVEL, null);
    let last = this.digestAt(0, null);
    if (this.levelMask === 0) return last;

    const hashes = new Uint8Array(32 * (countBits(this.levelMask) + 1));
    hashes.set(last);
    let at = 32;
    for (let level = 1; level <= MAX_LEVEL; level++) {
      if ((this.levelMask & (1 << (level - 1))) === 0) continue;
      last = this.digestAt(level, last);
      hashes.set(last, at);
      at += 32;
    }
    return hashes;
  }

  /** @param lower - hash of the next lower significant level, which stands for the data from the second on */
  private digestAt(level: number, lower: Uint8Array | null): Uint8Array {
    const { refs, bitLength } = this;
    scratch[0] = refs.length + (this.kind === 'ordinary' ? 0 : 8) + 32 * (this.levelMask & ((1 << level) - 1));
    scratch[1] = (bitLength >>> 3) + ((bitLength + 7) >>> 3);
    let at = 2;
    if (lower === null) {
      at += copyClosed(this.bytes, this.start, bitLength, scratch, at);
    } else {
      scratch.set(lower, at);
      at += 32;
    }

    const below = level + this.levelShift();
    for (let i = 0; i < refs.length; i++) {
      const depth = refs[i]!.depth(below);
      scratch[at++] = depth >>> 8;
      scratch[at++] = depth;
    }
    for (let i = 0; i < refs.length; i++) {
      refs[i]!.copyHash(below, scratch, at);
      at += 32;
    }
    const hash = new Uint8Array(32);
    blankHasher._cloneInto(hasher).update(scratch.subarray(0, at)).digestInto(hash);
    return hash;
  }
}

/** One hasher for all cells: a new one for each would cost as much as the hash. */
const hasher = sha256.create();
const blankHasher = sha256.create();

/** The longest representation: two descriptor bytes, the data, and a depth and a hash for each reference. */
const scratch = new Uint8Array(2 + 128 + 4 * (2 + 32));

/** For the reader of bags, which this file imports. */
export const makeCell = (kind: CellKind, bytes: Uint8Array, start: number, bitLength: number, refs: Cell[]): Cell =>
  new Cell(kind, bytes, start, bitLength, refs);
