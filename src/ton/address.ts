import { equalBytes, fromBase64, fromHex, toBase64, toHex, toUrlSafe } from './bytes';

const BOUNCEABLE = 0x11;
const NON_BOUNCEABLE = 0x51;
const TEST_ONLY = 0x80;

export class Address {
  readonly hash: Uint8Array;

  constructor(
    readonly workChain: number,
    hash: Uint8Array,
  ) {
    if (!Number.isInteger(workChain) || workChain < -128 || workChain > 127 || hash.length !== 32) {
      throw new Error('Invalid address');
    }
    this.hash = new Uint8Array(hash);
  }

  /** Reads the raw form ("0:" and 64 hexadecimal digits) and the friendly one. */
  static parse(text: string): Address {
    const raw = /^(-?\d{1,3}):([0-9a-f]{64})$/i.exec(text);
    return raw ? new Address(Number(raw[1]), fromHex(raw[2]!)) : Address.parseFriendly(text).address;
  }

  static parseFriendly(text: string): { address: Address; isBounceable: boolean; isTestOnly: boolean } {
    if (!/^[\w+/-]{48}$/.test(text)) throw new Error('Invalid address');
    const bytes = fromBase64(text);
    const tag = bytes[0]! & ~TEST_ONLY;
    const crc = crc16(bytes.subarray(0, 34));
    if ((tag !== BOUNCEABLE && tag !== NON_BOUNCEABLE) || bytes[34] !== crc >> 8 || bytes[35] !== (crc & 255)) {
      throw new Error('Invalid address');
    }
    return {
      address: new Address((bytes[1]! << 24) >> 24, bytes.subarray(2, 34)),
      isBounceable: tag === BOUNCEABLE,
      isTestOnly: (bytes[0]! & TEST_ONLY) !== 0,
    };
  }

  static isAddress(value: unknown): value is Address {
    return value instanceof Address;
  }

  equals(other: Address): boolean {
    return this.workChain === other.workChain && equalBytes(this.hash, other.hash);
  }

  toRawString(): string {
    return `${this.workChain}:${toHex(this.hash)}`;
  }

  toString({ urlSafe = true, bounceable = true, testOnly = false } = {}): string {
    const bytes = new Uint8Array(36);
    bytes[0] = (bounceable ? BOUNCEABLE : NON_BOUNCEABLE) | (testOnly ? TEST_ONLY : 0);
    bytes[1] = this.workChain;
    bytes.set(this.hash, 2);
    const crc = crc16(bytes.subarray(0, 34));
    bytes[34] = crc >> 8;
    bytes[35] = crc;
    const text = toBase64(bytes);
    return urlSafe ? toUrlSafe(text) : text;
  }
}

/** Null for a text that is no address. */
export function parseAddress(text: string): Address | null {
  try {
    return Address.parse(text);
  } catch {
    return null;
  }
}

/** An address with the flags of its text. The raw form has none: it counts as bounceable. Throws for any other text. */
export const parseAnyStringAddress = (text: string, isTestOnly: boolean): FriendlyAddress =>
  text.includes(':') ? { address: Address.parse(text), isBounceable: true, isTestOnly } : Address.parseFriendly(text);

export type FriendlyAddress = ReturnType<typeof Address.parseFriendly>;

/** The text for a network. An address of testnet stays marked as one on mainnet, where perhaps nobody holds its keys. */
export const friendlyText = ({ address, isBounceable, isTestOnly }: FriendlyAddress, isTestnet: boolean): string =>
  address.toString({ bounceable: isBounceable, testOnly: isTestOnly || isTestnet });

/** Null for a text that is no address in friendly form. */
export function parseFriendlyAddress(text: string): FriendlyAddress | null {
  try {
    return Address.parseFriendly(text);
  } catch {
    return null;
  }
}

const CRC_TABLE = Uint16Array.from({ length: 256 }, (_, byte) => {
  let crc = byte << 8;
  for (let bit = 0; bit < 8; bit++) crc = (crc << 1) ^ (crc & 0x8000 ? 0x1021 : 0);
  return crc;
});

/** CRC-16 with polynomial 0x1021 and start value 0. The ids of get-methods are made of it, too. */
export function crc16(bytes: Uint8Array): number {
  let crc = 0;
  for (const byte of bytes) crc = ((crc << 8) & 0xffff) ^ CRC_TABLE[(crc >> 8) ^ byte]!;
  return crc;
}
