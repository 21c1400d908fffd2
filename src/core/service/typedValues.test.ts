/*
 * Sends examples through each codec in both directions, then feeds it what it has to refuse.
 * Reading is more lenient than writing, so the text written back often differs from the one that
 * was read.
 */
import { describe, expect, it } from 'vitest';
import { z } from 'zod';
import { Address } from '@/ton/address';
import { toBase64 } from '@/ton/bytes';
import { writeBoc } from '@/ton/cell/boc';
import { Cell } from '@/ton/cell/Cell';
import { commentBody } from '@/ton/comment';
import { address, addressExternal, bignum, buffer, cell, createEnumType } from './typedValues';

/**
 * Three bytes of 251 are "+/v7" in Base64 and "-_v7" in the form for URLs, so the two alphabets
 * give different texts.
 */
const someone = new Address(0, new Uint8Array(32).fill(251));
const note = commentBody('A note');
enum Level {
  Low,
  High,
}
const level = createEnumType(Level, 'Level');

describe('typed values', () => {
  // The columns are codec, text read, value and text written. For `buffer`, "AQID-_" is left after
  // the skipping: 1, 2, 3 and 251, written back with padding.
  it.each<[z.ZodType, unknown, unknown, unknown]>([
    [address(false), someone.toString({ urlSafe: false, bounceable: false }), someone, someone.toString()],
    [address(true), someone.toString(), someone, someone.toString({ testOnly: true })],
    [bignum, ' -18446744073709551617 ', -(2n ** 64n) - 1n, '-18446744073709551617'],
    [bignum, '0xff', 255n, '255'],
    [bignum, '', 0n, '0'],
    [cell, toBase64(writeBoc([note, Cell.EMPTY])), note, note.toBase64()],
    [buffer, 'AQ\nID-_ !', Uint8Array.of(1, 2, 3, 251), 'AQID+w=='],
    [addressExternal, '00101', { value: 5n, bits: 5 }, '00101'],
    [addressExternal, '', { value: 0n, bits: 0 }, ''],
    [level, 1, Level.High, 1],
  ])('are read and written back (%#)', (codec, wire, value, written) => {
    expect(codec.parse(wire)).toEqual(value);
    expect(z.encode(codec, value)).toBe(written);
  });

  it.each<[string, z.ZodType, unknown]>([
    ['Address', address(false), someone.toRawString()],
    ['BigInt', bignum, 1_000_000_000],
    ['BigInt', bignum, '1.5'],
    ['BigInt', bignum, '1e9'],
    ['Cell', cell, 'AAAA'],
    ['Buffer', buffer, null],
    ['AddressExternal', addressExternal, '012'],
    ['Level', level, 'High'],
  ])('%s refuses what is none (%#)', (name, codec, wire) => {
    // A wrong type fails before `read` and a bad text inside it, yet both must give exactly one
    // issue under the codec's name.
    expect(codec.safeParse(wire).error?.issues).toMatchObject([{ message: name }]);
  });
});
