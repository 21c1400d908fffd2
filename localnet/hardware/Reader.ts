import { Address } from '@/ton/address';
import { Failure } from './status';

/** All that the device ever learns of a cell. */
export interface Reference {
  depth: number;
  hash: Uint8Array;
}

/** An amount keeps the bytes that it came in: a leading zero changes what is signed. */
export interface Amount {
  bytes: Uint8Array;
  value: bigint;
}

const numberOf = (bytes: Uint8Array) => bytes.reduce((sum, byte) => (sum << 8n) | BigInt(byte), 0n);

/** Reads the fields of a command. Whatever doesn't read fails with the one status word. */
export class Reader {
  #rest: Uint8Array;
  readonly #status: number;

  constructor(bytes: Uint8Array, status: number) {
    this.#rest = bytes;
    this.#status = status;
  }

  get left(): number {
    return this.#rest.length;
  }

  check(holds: unknown): asserts holds {
    if (!holds) throw new Failure(this.#status);
  }

  bytes(count: number): Uint8Array {
    this.check(count <= this.left);
    const taken = this.#rest.subarray(0, count);
    this.#rest = this.#rest.subarray(count);
    return taken;
  }

  big(size: number): bigint {
    return numberOf(this.bytes(size));
  }

  number(size: 1 | 2 | 4): number {
    return Number(this.big(size));
  }

  flag(): boolean {
    const byte = this.number(1);
    this.check(byte <= 1);
    return byte === 1;
  }

  optional<Value>(read: () => Value): Value | null {
    return this.flag() ? read() : null;
  }

  amount(): Amount {
    const count = this.number(1);
    this.check(count <= 15);
    const bytes = this.bytes(count);
    return { bytes, value: numberOf(bytes) };
  }

  address(): Address {
    const workchain = this.number(1);
    this.check(workchain === 0 || workchain === 0xff);
    return new Address(workchain === 0 ? 0 : -1, this.bytes(32));
  }

  reference(): Reference {
    return { depth: this.number(2), hash: this.bytes(32) };
  }

  printable(count: number): string {
    const bytes = this.bytes(count);
    this.check(bytes.every((byte) => byte >= 0x20 && byte <= 0x7e));
    return String.fromCharCode(...bytes);
  }

  path(): number[] {
    return Array.from({ length: this.number(1) }, () => this.number(4));
  }

  end(): void {
    this.check(this.left === 0);
  }
}
