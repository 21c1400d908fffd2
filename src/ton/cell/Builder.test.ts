/*
 * Writes values with a builder, finishes the cell and reads them back through a slice. Numbers are
 * tried at many widths and bit offsets, then the other kinds of field follow one another in a
 * single cell, where one misread length would upset everything after it. The last test checks that
 * a refused store or load leaves the position unchanged.
 */
import { describe, expect, it } from 'vitest';
import { Address } from '../address';
import { beginCell } from './Builder';
import { Cell } from './Cell';

/**
 * The widths lie around the bounds of bytes, of 32 and 48 bits, and of the 53 bits that a number
 * holds exactly. The widest case takes 8 + 2 * 500 + 1 = 1009 bits, which still fits into a cell.
 */
const WIDTHS = [1, 2, 7, 8, 9, 15, 31, 32, 33, 47, 48, 49, 52, 53, 54, 64, 95, 96, 97, 255, 256, 257, 500];
const PATTERN = BigInt(`0x${'a5c396f17e2b4d08'.repeat(8)}`);

describe('building and reading', () => {
  it('reads numbers as they were written, at any position and of any width', () => {
    for (let shift = 0; shift < 9; shift++) {
      for (const bits of WIDTHS) {
        const value = BigInt.asUintN(bits, PATTERN);
        const signed = BigInt.asIntN(bits, PATTERN);
        const builder = beginCell().storeUint(0, shift).storeUint(value, bits).storeInt(signed, bits).storeBit(1);
        expect(builder.bits).toBe(shift + 2 * bits + 1);
        const slice = builder.endCell().beginParse().skip(shift);
        // Numbers and bigints are written by different code, so both must produce the same cell.
        // Preloading does not advance, which lets the same bits be read again below.
        if (bits <= 53) {
          expect(slice.preloadUint(bits)).toBe(Number(value));
          expect(slice.preloadInt(bits)).toBe(Number(signed));
          const same = beginCell().storeUint(0, shift).storeUint(Number(value), bits).storeInt(Number(signed), bits);
          expect(same.storeBit(1).endCell().equals(builder.endCell())).toBe(true);
        }
        expect(slice.loadUintBig(bits)).toBe(value);
        expect(slice.loadIntBig(bits)).toBe(signed);
        expect(slice.loadBit()).toBe(true);
        slice.endParse();
      }
    }
  });

  it('keeps the other fields apart', () => {
    const address = new Address(-1, new Uint8Array(32).fill(0x5a));
    const inner = beginCell().storeUint(5, 3).storeRef(Cell.EMPTY).endCell();
    const cell = beginCell()
      .storeCoins(10n ** 18n)
      .storeCoins(0)
      .storeAddress(address)
      .storeAddress(null)
      .storeMaybeRef(null)
      .storeMaybeRef(inner)
      .storeVarUint(2n ** 247n, 5)
      .storeBits(new Uint8Array([0b10110111]), 3, 4)
      .storeSlice(inner.beginParse().skip(1))
      .storeBuilder(beginCell().storeUint(9, 5))
      .endCell();
    const slice = cell.beginParse();
    expect(slice.loadCoins()).toBe(10n ** 18n);
    expect(slice.loadCoins()).toBe(0n);
    expect(slice.loadAddress().equals(address)).toBe(true);
    expect(slice.clone().loadMaybeAddress()).toBeNull();
    // The two bits of the null address are consumed although this throws. If the slice stayed on
    // them, the second `loadMaybeRef` below would meet a zero bit and return null.
    expect(() => slice.loadAddress()).toThrow();
    expect(slice.loadMaybeRef()).toBeNull();
    expect(slice.loadMaybeRef()).toBe(inner);
    expect(slice.loadVarUint(5)).toBe(2n ** 247n);
    // Bits 3 to 6 of 10110111 are 1011, and they come back aligned to the top of the byte.
    expect(slice.loadBits(4)).toEqual(new Uint8Array([0b10110000]));
    // What is left is 01 from the inner slice and 01001 from the builder.
    expect(slice.asCell().equals(beginCell().storeUint(0b0101001, 7).storeRef(Cell.EMPTY).endCell())).toBe(true);
    expect(slice.loadUint(2)).toBe(1);
    expect(slice.loadUint(5)).toBe(9);
    expect(slice.loadRef()).toBe(Cell.EMPTY);
    slice.endParse();
  });

  it('refuses what does not fit, and goes on from where it was', () => {
    // This leaves 23 free bits, so some stores below fail for lack of room and others because of
    // their value.
    const builder = beginCell().storeUint(1, 1000);
    for (const store of [
      () => builder.storeUint(0, 24),
      () => builder.storeUint(8, 3),
      () => builder.storeUint(8n, 3),
      () => builder.storeUint(-1, 8),
      () => builder.storeUint(0.5, 8),
      () => builder.storeUint(Number.NaN, 8),
      () => builder.storeInt(4, 3),
      () => builder.storeInt(-5, 3),
      () => builder.storeInt(-5n, 3),
      () => builder.storeCoins(-1),
      () => builder.storeCoins(2n ** 120n),
      () => builder.storeCoins(2n ** 31n),
      () => builder.storeAddress(new Address(0, new Uint8Array(32))),
      () => builder.storeBytes(new Uint8Array(3)),
    ]) {
      expect(store).toThrow();
    }
    // An address and an amount are written in several steps. Their first bits would fit here, so
    // the count stays at 1000 only because the whole size is checked beforehand.
    expect(builder.bits).toBe(1000);

    const slice = builder.endCell().beginParse().skip(990);
    for (const load of [
      () => slice.loadUint(11),
      () => slice.loadUint(-1),
      () => slice.loadUintBig(11),
      () => slice.loadBytes(2),
      () => slice.loadRef(),
      () => beginCell().storeUint(15, 4).endCell().beginParse().loadCoins(),
      () => slice.endParse(),
    ]) {
      expect(load).toThrow();
    }
    expect(slice.loadUint(10)).toBe(1);
    expect(() => [1, 2, 3, 4, 5].reduce((cell) => cell.storeRef(Cell.EMPTY), beginCell())).toThrow();
  });
});
