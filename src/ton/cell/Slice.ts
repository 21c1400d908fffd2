import { Address } from '../address';
import { concatBytes, utf8 } from '../bytes';
import { copyBits, readBigint, readNumber } from './bits';
import type { Cell } from './Cell';

/** Reads a cell from front to back. Reading past the end throws and leaves the position where it was. */
export class Slice {
  private bit = 0;
  private ref = 0;

  constructor(private readonly cell: Cell) {}

  get remainingBits(): number {
    return this.cell.bitLength - this.bit;
  }

  get remainingRefs(): number {
    return this.cell.refs.length - this.ref;
  }

  loadBit(): boolean {
    return this.loadUint(1) === 1;
  }

  preloadBit(): boolean {
    return this.preloadUint(1) === 1;
  }

  /** Up to 53 bits. */
  loadUint(bits: number): number {
    const value = this.preloadUint(bits);
    this.bit += bits;
    return value;
  }

  preloadUint(bits: number): number {
    if (bits > 53) throw new Error('A number holds 53 bits at most');
    return readNumber(this.cell.bytes, this.need(bits), bits);
  }

  loadUintBig(bits: number): bigint {
    const value = this.preloadUintBig(bits);
    this.bit += bits;
    return value;
  }

  preloadUintBig(bits: number): bigint {
    return readBigint(this.cell.bytes, this.need(bits), bits);
  }

  /** Up to 53 bits. */
  loadInt(bits: number): number {
    const value = this.preloadInt(bits);
    this.bit += bits;
    return value;
  }

  preloadInt(bits: number): number {
    const value = this.preloadUint(bits);
    return bits > 0 && value >= 2 ** (bits - 1) ? value - 2 ** bits : value;
  }

  loadIntBig(bits: number): bigint {
    const value = this.preloadIntBig(bits);
    this.bit += bits;
    return value;
  }

  preloadIntBig(bits: number): bigint {
    return BigInt.asIntN(bits, this.preloadUintBig(bits));
  }

  /** An amount of nanotons. */
  loadCoins(): bigint {
    return this.loadVarUint(4);
  }

  preloadCoins(): bigint {
    return this.clone().loadCoins();
  }

  /** A number after its length in bytes, which is written in `lengthBits` bits. */
  loadVarUint(lengthBits: number): bigint {
    const bits = this.preloadUint(lengthBits) * 8;
    const value = readBigint(this.cell.bytes, this.need(lengthBits + bits) + lengthBits, bits);
    this.bit += lengthBits + bits;
    return value;
  }

  loadBytes(count: number): Uint8Array {
    return this.loadBits(count * 8);
  }

  preloadBytes(count: number): Uint8Array {
    return this.preloadBits(count * 8);
  }

  /** The bits from the first byte's highest bit on, closed by zeros. */
  loadBits(count: number): Uint8Array {
    const bits = this.preloadBits(count);
    this.bit += count;
    return bits;
  }

  preloadBits(count: number): Uint8Array {
    const from = this.need(count);
    const bits = new Uint8Array((count + 7) >>> 3);
    copyBits(this.cell.bytes, from, bits, 0, count);
    return bits;
  }

  /** Reads bits into a place of other bytes whose bits are still zero. */
  copyTo(bytes: Uint8Array, at: number, count: number): void {
    copyBits(this.cell.bytes, this.need(count), bytes, at, count);
    this.bit += count;
  }

  loadAddress(): Address {
    const address = this.loadMaybeAddress();
    if (address === null) throw new Error('Address is missing');
    return address;
  }

  loadMaybeAddress(): Address | null {
    const kind = this.preloadUint(2);
    if (kind === 0) {
      this.bit += 2;
      return null;
    }
    if (kind !== 2 || this.preloadUint(3) !== 4) throw new Error('Not a plain internal address');
    this.need(267);
    this.bit += 3;
    return new Address(this.loadInt(8), this.loadBytes(32));
  }

  loadRef(): Cell {
    const cell = this.preloadRef();
    this.ref++;
    return cell;
  }

  preloadRef(): Cell {
    const cell = this.cell.refs[this.ref];
    if (cell === undefined) throw new Error('No more references in the cell');
    return cell;
  }

  /** A reference after a bit that tells whether it is there. */
  loadMaybeRef(): Cell | null {
    const cell = this.preloadMaybeRef();
    this.bit++;
    if (cell !== null) this.ref++;
    return cell;
  }

  preloadMaybeRef(): Cell | null {
    return this.preloadBit() ? this.preloadRef() : null;
  }

  /** The rest as UTF-8 text, which may go on in a chain of references. */
  loadStringTail(): string {
    return utf8.decode(this.loadBytesTail());
  }

  /** The rest as bytes, which may go on in a chain of references. */
  loadBytesTail(): Uint8Array {
    const parts: Uint8Array[] = [];
    for (let slice: Slice | null = this; slice !== null; ) {
      if (slice.remainingBits % 8 !== 0 || slice.remainingRefs > 1) throw new Error('Not a chain of bytes');
      parts.push(slice.loadBits(slice.remainingBits));
      slice = slice.remainingRefs > 0 ? slice.loadRef().beginParse() : null;
    }
    return concatBytes(...parts);
  }

  skip(bits: number): this {
    this.need(bits);
    this.bit += bits;
    return this;
  }

  clone(): Slice {
    const slice = new Slice(this.cell);
    slice.bit = this.bit;
    slice.ref = this.ref;
    return slice;
  }

  /** What has not been read yet, as an ordinary cell. The position stays. */
  asCell(): Cell {
    const { cell, bit, ref } = this;
    const isWhole = bit === 0 && ref === 0 && !cell.isExotic;
    return isWhole ? cell : cell.part(bit, cell.bitLength, ref, cell.refs.length);
  }

  /** Throws when something has not been read. */
  endParse(): void {
    if (this.remainingBits > 0 || this.remainingRefs > 0) throw new Error('Unexpected data at the end of a cell');
  }

  /** The position of the next bits in the cell's bytes, once it is sure that there are enough. */
  private need(bits: number): number {
    if (!(bits >= 0) || this.bit + bits > this.cell.bitLength) throw new Error('No more bits in the cell');
    return this.cell.start * 8 + this.bit;
  }
}
