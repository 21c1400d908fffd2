/*
 * Checks reduceNuvelaBalances with a table of account lists and TON prices, each with the nanotons
 * expected. The rows cover plain sums, rounding, missing accounts and unreadable input. One fixed
 * price map serves every row.
 */
import { expect, test } from 'vitest';
import type { GeneralNuvelaAccount } from '../../card/data/records';
import { reduceNuvelaBalances } from './cardBalance';

/**
 * Builds just the fields that the sum reads, with six decimals unless told otherwise.
 */
const account = (ticker: string, balance: string, decimals = 6) =>
  ({ balance, cryptoCurrency: { ticker, decimals } }) as GeneralNuvelaAccount;

// Ten dollars at 3 $ make 3.333… TON, cut to 3_333_000_000n.
test.each<[accounts: (GeneralNuvelaAccount | null)[], usd: number, nanotons: bigint | undefined]>([
  [[account('TON', '250000000', 9), account('USDT', '10000000')], 2.5, 4_250_000_000n],
  [[account('USDT', '10000000')], 3, 3_333_000_000n],
  [[account('USDT', '10000000000', 9)], 3, 3_333_000_000n],
  [[account('USDC', '10', 0)], 3, 3_333_000_000n],
  [[account('USDT', '10000000')], 0, undefined],
  [[account('XAUT0', '1500000'), account('USDY', '2000000')], 2, 1_501_000_000_000n],
  [[account('USDT', '1234567890000')], 0.5, 2_469_135_780_000_000n],
  [[null, account('USDT', '0'), { balance: '5' } as GeneralNuvelaAccount], 2, 0n],
  [[account('USDT', '1'), account('TON', '1.5', 9)], 2, undefined],
  [[account('USDT', 'much')], 2, undefined],
])('card accounts %# at %d dollars for a REZA hold %s', (accounts, usd, nanotons) => {
  const prices = new Map([
    ['XAUT0', 2000],
    ['USDY', 1],
  ]);
  // One unreadable balance makes the whole result undefined.
  expect(reduceNuvelaBalances(accounts, usd, prices)).toBe(nanotons);
});
