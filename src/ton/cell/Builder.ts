import type { Address } from '../address';
import { utf8 } from '../bytes';
import { copyBits, writeBigint, writeNumber } from './bits';
import { Cell, type CellKind, MAX_BITS, MAX_REFS } from './Cell';
import type { Slice } from './Slice';

export const beginCell = (): Builder => new Builder();

/** Fills a cell from front to back. Whatever does not fit throws and leaves the builder as it was. */
export class Builder {
  /** Where the cell's bytes begin in `bytes`. */
  private start = claimSlot();
  private bytes = slab;
  private length = 0;
  private cells: Cell[] = [];
  /** The slot belongs to a finished cell: go on in another. */
  private isFinished = false;

  get bits(): number {
    return this.length;
  }

  get refs(): number {
    return this.cells.length;
  }

  get availableBits(): number {
    return MAX_BITS - this.length;
  }

  get availableRefs(): number {
    return MAX_REFS - this.cells.length;
  }

  storeBit(bit: boolean | number): this {
    const at = this.grow(1);
    if (bit) this.bytes[at >>> 3]! |= 0x80 >> (at & 7);
    return this;
  }

  storeUint(value: number | bigint, bits: number): this {
    if (typeof value === 'number') {
      if (!Number.isSafeInteger(value) || value < 0 || (bits <= 53 && value >= 2 ** bits))
        throw outOfRange(value, bits);
      const at = this.grow(bits);
      const width = Math.min(bits, 53);
      writeNumber(this.bytes, at + bits - width, value, width);
      return this;
    }
    if (value < 0n || value >> BigInt(bits) !== 0n) throw outOfRange(value, bits);
    const at = this.grow(bits);
    writeBigint(this.bytes, at, value, bits);
    return this;
  }

  storeInt(value: number | bigint, bits: number): this {
    if (typeof value === 'number' && bits <= 53) {
      const half = 2 ** (bits - 1);
      if (!Number.isInteger(value) || value < -half || value >= half) throw outOfRange(value, bits);
      return this.storeUint(value < 0 ? value + 2 * half : value, bits);
    }
    const whole = BigInt(value);
    if (BigInt.asIntN(bits, whole) !== whole) throw outOfRange(value, bits);
    return this.storeUint(BigInt.asUintN(bits, whole), bits);
  }

  /** An amount of nanotons. */
  storeCoins(amount: number | bigint): this {
    return this.storeVarUint(amount, 4);
  }

  /** The number after its length in bytes, which takes `lengthBits` bits. */
  storeVarUint(value: number | bigint, lengthBits: number): this {
    const whole = BigInt(value);
    if (whole < 0n) throw outOfRange(value, lengthBits);
    const size = whole === 0n ? 0 : Math.ceil(whole.toString(16).length / 2);
    if (size >= 2 ** lengthBits) throw outOfRange(value, lengthBits);
    this.check(lengthBits + size * 8, 0);
    return this.storeUint(size, lengthBits).storeUint(whole, size * 8);
  }

  storeBytes(bytes: Uint8Array): this {
    return this.storeBits(bytes, 0, bytes.length * 8);
  }

  /** @param from - position of the first bit, counted from the first byte's highest */
  storeBits(bytes: Uint8Array, from: number, count: number): this {
    if (!(from >= 0 && count >= 0 && from + count <= bytes.length * 8)) throw new Error('Not that many bits');
    const at = this.grow(count);
    copyBits(bytes, from, this.bytes, at, count);
    return this;
  }

  storeAddress(address: Address | null): this {
    if (address === null) return this.storeUint(0, 2);
    this.check(267, 0);
    return this.storeUint(4, 3).storeInt(address.workChain, 8).storeBytes(address.hash);
  }

  storeRef(cell: Cell): this {
    this.check(0, 1);
    this.cells.push(cell);
    return this;
  }

  /** A bit that tells whether there is a reference, and the reference. */
  storeMaybeRef(cell: Cell | null): this {
    if (cell === null) return this.storeBit(0);
    this.check(1, 1);
    return this.storeBit(1).storeRef(cell);
  }

  /** What the slice has not read yet; the slice stays where it is. */
  storeSlice(slice: Slice): this {
    const { bytes, start, bitLength, refs } = slice.asCell();
    return this.storeContent(bytes, start, bitLength, refs);
  }

  storeBuilder(builder: Builder): this {
    return this.storeContent(builder.bytes, builder.start, builder.length, builder.cells);
  }

  /** UTF-8 text, which goes on in a chain of references when the cell is full. */
  storeStringTail(text: string): this {
    return this.storeBytesTail(utf8.encode(text));
  }

  /** Bytes, which go on in a chain of references when the cell is full. */
  storeBytesTail(bytes: Uint8Array): this {
    const room = Math.min(this.availableBits >>> 3, bytes.length);
    const size = MAX_BITS >>> 3;
    let rest: Cell | null = null;
    for (let at = room + Math.floor((bytes.length - room - 1) / size) * size; at >= room; at -= size) {
      const builder = beginCell().storeBytes(bytes.subarray(at, at + size));
      rest = (rest === null ? builder : builder.storeRef(rest)).endCell();
    }
    if (rest !== null) this.storeRef(rest);
    return this.storeBytes(bytes.subarray(0, room));
  }

  storeWritable(write: (builder: Builder) => void): this {
    write(this);
    return this;
  }

  /** @param kind - for an exotic cell, whose data begins with the byte of its kind */
  endCell(kind: CellKind = 'ordinary'): Cell {
    this.isFinished = true;
    return new Cell(kind, this.bytes, this.start, this.length, this.cells.slice());
  }

  private storeContent(bytes: Uint8Array, start: number, bits: number, refs: readonly Cell[]): this {
    this.check(bits, refs.length);
    const at = this.grow(bits);
    copyBits(bytes, start * 8, this.bytes, at, bits);
    this.cells.push(...refs);
    return this;
  }

  private check(bits: number, refs: number): void {
    if (!(bits >= 0 && this.length + bits <= MAX_BITS)) throw new Error('Too many bits for a cell');
    if (this.cells.length + refs > MAX_REFS) throw new Error('Too many references for a cell');
  }

  /** Returns the position of the new bits in `bytes`. */
  private grow(bits: number): number {
    this.check(bits, 0);
    if (this.isFinished) {
      const { bytes, start } = this;
      this.start = claimSlot();
      this.bytes = slab;
      copyBits(bytes, start * 8, this.bytes, this.start * 8, this.length);
      this.isFinished = false;
    }
    const at = this.start * 8 + this.length;
    this.length += bits;
    return at;
  }
}

/** Cells share larger arrays: an array for each would take longer to make than to fill. */
const SLOT = 128;
let slab = new Uint8Array(64 * SLOT);
let slots = 0;

function claimSlot(): number {
  if (slots * SLOT === slab.length) {
    slab = new Uint8Array(slab.length);
    slots = 0;
  }
  return SLOT * slots++;
}

const outOfRange = (value: number | bigint, bits: number): Error =>
  new Error(`${value} does not fit into ${bits} bits`);
