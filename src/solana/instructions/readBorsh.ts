import { base58, hex } from '@scure/base';
import { utf8 } from '@/ton/bytes';
import { uintOf } from '../uintOf';
import { type IdlFields, type IdlType, nuvelaIdl } from './nuvelaIdl';

export interface InstructionArgument {
  name: string;
  type: string;
  /** Integers in decimal, keys in Base58, bytes in hex, records as JSON. Empty for an option that isn't used. */
  data: string;
}

const widths = { u8: 1, u32: 4, u64: 8, i32: 4, i64: 8 };

function typeText(type: IdlType): string {
  if (typeof type === 'string') return type;
  if ('bytes' in type) return `[u8; ${type.bytes}]`;
  return 'option' in type ? `Option<${type.option}>` : type.defined;
}

/** Reads little-endian values in a row, and throws where the bytes end too early. Programs ignore what follows. */
export function readBorsh(bytes: Uint8Array, fields: IdlFields): InstructionArgument[] {
  let offset = 0;
  const take = (length: number) => {
    offset += length;
    if (offset > bytes.length) throw new Error('The instruction ends too early');
    return bytes.subarray(offset - length, offset);
  };

  const read = (type: IdlType): string => {
    if (type === 'pubkey') return base58.encode(take(32));
    if (type === 'bool') {
      const [byte] = take(1);
      if (byte !== 0 && byte !== 1) throw new Error('Neither true nor false');
      return String(byte === 1);
    }
    if (type === 'string') return utf8.decode(take(Number(read('u64'))));
    if (typeof type === 'string') {
      const value = uintOf(take(widths[type]));
      return String(type.startsWith('i') ? BigInt.asIntN(widths[type] * 8, value) : value);
    }
    if ('bytes' in type) return hex.encode(take(type.bytes));
    if ('option' in type) return read('bool') === 'true' ? read(type.option) : '';
    const members = Object.entries(nuvelaIdl.types[type.defined]);
    return JSON.stringify(Object.fromEntries(members.map(([name, member]) => [name, read(member)])));
  };

  return Object.entries(fields).map(([name, type]) => ({ name, type: typeText(type), data: read(type) }));
}
