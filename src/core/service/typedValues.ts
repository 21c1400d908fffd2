import { z } from 'zod';
import { Address } from '@/ton/address';
import { fromBase64, toBase64 } from '@/ton/bytes';
import { readBoc } from '@/ton/cell/boc';
import { Cell } from '@/ton/cell/Cell';
import type { ExternalAddress } from '@/ton/tlb/message';

/** A value that travels as text. `z.encode` writes it back; a text that `read` refuses fails under the codec's name. */
const textCodec = <Value>(
  name: string,
  schema: z.ZodType<Value, Value>,
  read: (text: string) => Value,
  write: (value: Value) => string,
) =>
  z.codec(z.string({ error: name }), schema, {
    decode(text, context) {
      try {
        return read(text);
      } catch {
        context.issues.push({ code: 'custom', message: name, input: text });
        return z.NEVER;
      }
    },
    encode: write,
  });

/** In friendly form alone. */
export const address = (testOnly: boolean) =>
  textCodec(
    'Address',
    z.custom<Address>(Address.isAddress),
    (text) => Address.parseFriendly(text).address,
    (value) => value.toString({ testOnly }),
  );

/** Whatever `BigInt` reads: also a sign, "0x" and the empty text. */
export const bignum = textCodec('BigInt', z.bigint(), BigInt, String);

/** The first root of a bag of cells in Base64. */
export const cell = textCodec(
  'Cell',
  z.custom<Cell>((value) => value instanceof Cell),
  (text) => readBoc(fromBase64(text))[0]!,
  (value) => value.toBase64(),
);

/** Base64, of which it skips what is none. */
export const buffer = textCodec(
  'Buffer',
  z.custom<Uint8Array>((value) => value instanceof Uint8Array),
  (text) => {
    const letters = text.split('=')[0]!.replace(/[^\w+/-]/g, '');
    return fromBase64(letters.length % 4 === 1 ? letters.slice(0, -1) : letters);
  },
  toBase64,
);

/** One character for each bit. */
export const addressExternal = textCodec<ExternalAddress>(
  'AddressExternal',
  z.object({ value: z.bigint(), bits: z.number() }),
  (text) => {
    if (/[^01]/.test(text)) throw new Error('Not bits');
    return { value: BigInt(`0b0${text}`), bits: text.length };
  },
  ({ value, bits }) => (bits ? value.toString(2).padStart(bits, '0') : ''),
);

/** Of an enumeration of numbers it takes the numbers, not their names. */
export const createEnumType = <const Members extends Record<string, string | number>>(
  enumeration: Members,
  name = 'enum',
) => z.enum(enumeration, { error: name });
