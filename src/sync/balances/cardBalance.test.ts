/*
 * Checks the sums over card accounts and prepaid cards, which are done in whole numbers. The cases
 * keep three results apart: a worth, null for what has no price and is left out, and undefined for
 * what isn't known yet and leaves the whole sum unknown. Each row replaces just the prices that it
 * names.
 */
import { expect, test } from 'vitest';
import { Address } from '@/ton/address';
import type { HintsFull } from '../jettons/hintsFull';
import {
  jettonPricesOf,
  type NuvelaPrices,
  nuvelaWorth,
  prepaidBalance,
  reduceNuvelaBalances,
  reducePrepaidBalances,
} from './cardBalance';

const [dogs, cats] = [1, 2].map((byte) => new Address(0, new Uint8Array(32).fill(byte))) as [Address, Address];
const account = (ticker: string, balance: string, decimals = 6, master?: Address) => ({
  network: 'ton-mainnet',
  balance,
  cryptoCurrency: { ticker, decimals, tokenContract: master?.toString({ bounceable: false }) },
});
/**
 * The hints write an address in its testnet form and the accounts in the non-bounceable one.
 * Prices are found only because both are brought to one key.
 */
const hints = [
  { jetton: { address: dogs.toString({ testOnly: true }) }, price: { prices: { USD: 0.0001 } } },
  { jetton: { address: cats.toString({ testOnly: true }) } },
];
const prices: NuvelaPrices = {
  isTestnet: false,
  ton: 2,
  usdy: 1.1,
  xaut0: 2000,
  jettons: jettonPricesOf({ hints } as HintsFull),
};

const tenDollars = account('USDT', '10000000');
/**
 * A million whole tokens at 0.0001 $ are 100 $, which is 50 TON at 2 $.
 */
const millionDogs = account('DOGS', '1000000000000000', 9, dogs);
const millionCats = account('CATS', '1000000000000000', 9, cats);

// Worths other than TON are cut down to thousandths: 10 $ at 3 $ are 3.333 TON, not 3.3333. A
// balance of 0 is worth 0 before its price is looked at, so empty gold doesn't hold up the sum
// while one unit of it does. "1.5" makes BigInt throw, which counts as unknown.
test.each<[name: string, accounts: (typeof tenDollars)[], read: Partial<NuvelaPrices>, nanotons: bigint | undefined]>([
  ['coins and dollars', [account('TON', '250000000', 9), tenDollars], { ton: 2.5 }, 4_250_000_000n],
  ['dollars with 6 decimals', [tenDollars], { ton: 3 }, 3_333_000_000n],
  ['dollars with 9 decimals', [account('USDT', '10000000000', 9)], { ton: 3 }, 3_333_000_000n],
  ['dollars without decimals', [account('USDC', '10', 0)], { ton: 3 }, 3_333_000_000n],
  ['many dollars', [account('USDT', '1234567890000')], { ton: 0.5 }, 2_469_135_780_000_000n],
  ['USDY', [account('USDY', '2000000')], {}, 1_100_000_000n],
  ['gold', [account('XAUT0', '1500000')], {}, 1_500_000_000_000n],
  ['a token with a price', [millionDogs], {}, 50_000_000_000n],
  ['a token without one', [millionCats, account('BONK', '5000000'), tenDollars], {}, 5_000_000_000n],
  ['test coins', [{ ...account('TON', '1000000000', 9), network: 'ton-testnet' }, tenDollars], {}, 5_000_000_000n],
  ['none', [], {}, 0n],
  ['none, before the prices', [], { ton: 0 }, undefined],
  ['dollars before the prices', [tenDollars], { ton: 0 }, undefined],
  ['gold before its price', [account('XAUT0', '1'), tenDollars], { xaut0: 0 }, undefined],
  ['no gold before its price', [account('XAUT0', '0'), tenDollars], { xaut0: 0 }, 5_000_000_000n],
  ['a token before the list of tokens', [millionDogs], { jettons: undefined }, undefined],
  ['dollars before the list of tokens', [tenDollars], { jettons: undefined }, 5_000_000_000n],
  ['a balance that is no whole number', [tenDollars, account('TON', '1.5', 9)], {}, undefined],
])('the worth of accounts: %s', (_name, accounts, read, nanotons) => {
  expect(reduceNuvelaBalances(accounts, { ...prices, ...read })).toBe(nanotons);
});

test('an account without a price has no worth, which is not 0', () => {
  // The first has a currency but no price in the hints, the second has no currency at all.
  expect([nuvelaWorth(millionCats, prices), nuvelaWorth({ balance: '5', network: 'solana' }, prices)]).toEqual([
    null,
    null,
  ]);
});

// Digits after the ninth decimal are cut off, not rounded. 9007199254740993 is 2^53 + 1, which a
// JavaScript number can't hold, so the text must not pass through one.
test.each([
  ['12.5', 12_500_000_000n],
  ['-3', -3_000_000_000n],
  ['0.1234567899', 123_456_789n],
  ['9007199254740993.01', 9_007_199_254_740_993_010_000_000n],
  ['abc', null],
  ['', null],
  ['1e3', null],
])('a prepaid balance of "%s" is %s billionths', (text, billionths) => {
  expect(prepaidBalance(text)).toBe(billionths);
});

test('prepaid cards count by their own rates, and those that cannot be read not at all', () => {
  // 10 $ and 12.5 / 0.8 = 15.625 $ make 25.625 $. "constructor" is a name that plain objects
  // inherit, so a lookup that didn't ask for own keys would find a function in place of a rate.
  const cards = [
    { fiatBalance: '10', fiatCurrency: 'USD' },
    { fiatBalance: '12.5', fiatCurrency: 'EUR' },
    { fiatBalance: 'abc', fiatCurrency: 'USD' },
    { fiatBalance: '7', fiatCurrency: 'constructor' },
  ];
  expect(reducePrepaidBalances(cards, { USD: 1, EUR: 0.8 })).toBe(25_625_000_000n);
  expect(reducePrepaidBalances(cards, {})).toBeUndefined();
});
