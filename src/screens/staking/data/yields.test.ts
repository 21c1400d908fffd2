/*
 * Checks the yield figures from one election's bonuses up to the line shown for a pool, then the
 * worth of pool shares. Most cases are plain calculations; one runs a query against a client of
 * its own to see when a saved yield is read again.
 */
import { QueryClient, QueryObserver } from '@tanstack/react-query';
import { expect, test, vi } from 'vitest';
import { queryClient } from '@/sync/cache/queryClient';
import { worthOfShares } from '@/sync/staking/rates';
import { netApy, poolLine } from './apyText';
import { calculateApy, poolApyOf, stakingApyQuery } from './yields';

/**
 * In milliseconds. Two such rounds fit 240 whole times into a year, so a bonus of 1 on 1000 gives
 * 1.001 ** 240 - 1, or 27.10967 percent.
 */
const validatorsElectedFor = 65_536_000;

test("a year of one election's yield", () => {
  expect(calculateApy(1000n, 1n, validatorsElectedFor)).toBe('27.10967');
  expect(calculateApy(0n, 1n, validatorsElectedFor)).toBe('0.00000');
});

test("a pool has the last round's yield, or the one before if its points name that", () => {
  const election = (id: number, totalStake: bigint) => ({ id, totalStake, bonuses: 1n, unfreezeAt: 0, stakeHeld: 0 });
  // Round 3 starts at 3000, which is not before `startWorkTime`, so it is left out. Round 2 is
  // then the last one with 2.42891, and round 1 the one before with 27.10967.
  const electionsHistory = [election(3, 10n), election(2, 10_000n), election(1, 1000n)];
  const status = { electionsHistory, startWorkTime: 3000, validatorsElectedFor };
  const points = (globalApy: string) => [{ globalApy, poolApy: '1', time: '' }];
  expect(poolApyOf(undefined, status)).toBe(2.42891);
  expect(poolApyOf(points('27.10967'), status)).toBe(27.10967);
  expect(poolApyOf(points('27.10968'), status)).toBe(2.42891);
  expect(poolApyOf(points('5'), undefined)).toBe(0);
  expect(poolApyOf(points('5'), { ...status, startWorkTime: 0 })).toBe(0);
});

test.each([
  [29, 0],
  [31, 1],
])('a yield that was saved %i minutes ago is read %i times when it is shown', (minutes, reads) => {
  const client = new QueryClient({ defaultOptions: queryClient.getDefaultOptions() });
  const options = { ...stakingApyQuery({ isTestnet: false }), queryFn: vi.fn(async () => ({ apy: 4 })) };
  client.setQueryData(options.queryKey, { apy: 5 }, { updatedAt: Date.now() - minutes * 60_000 });
  // Subscribes and leaves at once: subscribing alone decides whether a read starts. The limit lies
  // at 30 minutes.
  new QueryObserver(client, options).subscribe(() => {})();
  expect(options.queryFn).toHaveBeenCalledTimes(reads);
});

// The fee is in hundredths of a percent: 1000 is 10%, so 9.5 becomes 8.55. With a fee of 0 the
// line is the shortened pool address, even at a yield of 10.
test.each([
  [9.5, 1000, false, 'APY ≈ 8.55%'],
  [10, 1250, true, 'APY ≈ 8.75% • Pool Fee 12.5%'],
  [0, 1000, true, 'Pool Fee: 10%'],
  [10, 0, false, '0123456789...uvwxyz'],
])('a yield of %d and a fee of %i', (apy, poolFee, namesFee, line) => {
  expect(poolLine({ pool: '0123456789abcuvwxyz', apy: netApy(apy, poolFee), poolFee, namesFee })).toBe(line);
});

// A bigint rate is scaled by 10 ** 9, a plain number multiplies directly and the result is
// rounded: 1,358,023.7 becomes 1,358,024. No shares are worth 0 even without a rate.
test.each([
  [10_000_000_000n, 1_050_000_000n, 10_500_000_000n],
  [1_234_567n, 1.1, 1_358_024n],
  [0n, undefined, 0n],
  [1n, undefined, undefined],
  [undefined, 1.1, undefined],
])('%s shares at %s are worth %s', (shares, rate, worth) => expect(worthOfShares(shares, rate)).toBe(worth));
