import { describe, expect, test } from 'vitest';
import { Address } from './address';
import { beginCell } from './cell/Builder';
import { Cell } from './cell/Cell';
import {
  computeExternalMessageFees,
  computeFwdFees,
  computeGasPrices,
  computeMessageForwardFees,
  computeStorageFees,
} from './fees';
import { internal, storeMessageRelaxed } from './tlb/message';

const prices = { lumpPrice: 400_000n, bitPrice: 26_214_400n, cellPrice: 2_621_440_000n, firstFrac: 21_845 };
const leaf = (bits: number) => beginCell().storeBits(new Uint8Array(128), 0, bits).endCell();

test('a forward fee rounds up', () => {
  expect(computeFwdFees(prices, 2n, 10n)).toBe(400_000n + 2n * 40_000n + 10n * 400n);
  const fine = { lumpPrice: 7n, bitPrice: 1n, cellPrice: 65_536n };
  expect(computeFwdFees(fine, 3n, 0n)).toBe(10n);
  expect(computeFwdFees(fine, 3n, 1n)).toBe(11n);
});

test('gas beyond the flat limit rounds down', () => {
  const gas = { flatLimit: 100n, flatPrice: 40_000n, price: 26_214_401n };
  expect([0n, 100n, 101n, 201n].map((used) => computeGasPrices(used, gas))).toEqual([
    40_000n,
    40_000n,
    40_400n,
    80_400n,
  ]);
});

describe('messages', () => {
  test('an external message pays for all but its root, each cell once for every reference', () => {
    expect(computeExternalMessageFees(prices, leaf(1000))).toBe(400_000n);
    const shared = beginCell().storeRef(leaf(10)).storeRef(leaf(10)).endCell();
    const message = beginCell().storeRef(shared).storeRef(shared).endCell();
    expect(computeExternalMessageFees(prices, message)).toBe(computeFwdFees(prices, 6n, 40n));
  });

  test('an internal message pays for what lies below its body and its initial state', () => {
    const fees = (message: Parameters<typeof internal>[0]) =>
      computeMessageForwardFees(
        prices,
        beginCell()
          .storeWritable(storeMessageRelaxed(internal(message)))
          .endCell(),
      );
    const to = new Address(0, new Uint8Array(32));
    const total = ({ fees: first, remaining }: { fees: bigint; remaining: bigint }) => first + remaining;

    expect(fees({ to, value: 1n, body: leaf(20) })).toEqual({ fees: 133_331n, remaining: 266_669n });
    // Stored inline or in a reference, the body's own cell is free.
    expect(total(fees({ to, value: 1n, body: leaf(1000) }))).toBe(400_000n);
    const init = { code: beginCell().storeUint(0, 8).storeRef(leaf(3)).endCell(), data: leaf(5) };
    const body = beginCell().storeRef(leaf(7)).endCell();
    expect(total(fees({ to, value: 1n, body, init }))).toBe(computeFwdFees(prices, 4n, 23n));
  });

  test('a small message with 4^1000 paths is counted at once', () => {
    let cell = Cell.EMPTY;
    for (let i = 0; i < 1000; i++) {
      cell = beginCell().storeRef(cell).storeRef(cell).storeRef(cell).storeRef(cell).endCell();
    }
    const cells = (4n ** 1001n - 1n) / 3n - 1n;
    expect(computeExternalMessageFees(prices, Cell.fromBoc(cell.toBoc()))).toBe(computeFwdFees(prices, cells, 0n));
  });
});

describe('storage', () => {
  const period = (utime_since: number, price: bigint) => ({
    utime_since,
    bit_price_ps: price,
    cell_price_ps: 500n * price,
    mc_bit_price_ps: 1000n * price,
    mc_cell_price_ps: 500_000n * price,
  });
  const request = {
    lastPaid: 50,
    now: 300,
    storagePrices: [period(100, 1n), period(200, 3n)],
    storageStat: { cells: 2, bits: 24, publicCells: 0 },
    special: false,
    masterchain: false,
  };
  const perSecond = 1024n;

  test.each([
    ['both periods, rounded once', {}, (perSecond * 400n + 65_535n) / 65_536n],
    ['the later period only', { lastPaid: 250 }, (perSecond * 150n + 65_535n) / 65_536n],
    ['masterchain prices', { masterchain: true }, (perSecond * 400_000n + 65_535n) / 65_536n],
    ['nothing due', { lastPaid: 300 }, 0n],
    ['before the first period', { now: 99 }, 0n],
    ['no prices', { storagePrices: [] }, 0n],
    ['a special account', { special: true }, 0n],
  ])('%s', (_, change, fee) => {
    expect(computeStorageFees({ ...request, ...change })).toBe(fee);
  });
});
