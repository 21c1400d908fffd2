/*
 * Checks the reward estimates against worked numbers, from the yearly rate to the comparison of a
 * stake before and after a top-up.
 */
import { expect, test } from 'vitest';
import { fromNano, toNano } from '@/ton/coins';
import { estimateRewards, estimateTopUp, rewardRate } from './estimate';

// A fee counts in whole percents: 1250 is taken as 12, so 10 less 1.2 leaves 0.088, and 99 takes
// nothing.
test.each([
  [10, 1000, 0.09],
  [10, 1250, 0.088],
  [5, 99, 0.05],
  [0, 1000, undefined],
  [undefined, 1000, undefined],
])('a yield of %s and a fee of %i leave %s', (apy, fee, rate) => expect(rewardRate(apy, fee)).toBe(rate));

// The yearly decimals follow the monthly reward: 0.01 a year gets 8 because its month is below
// 0.01.
test.each([
  ['100', 0.09, ['9/2', '0.74/2', '0.025/2']],
  ['1000', 0.1, ['100/2', '8.229/2', '0.273/2']],
  ['10', 0.09, ['0.9/2', '0.074/2', '0.002/8']],
  ['1', 0.01, ['0.01/8', '0.001/8', '0/8']],
])('%s at %d earn %j', (amount, rate, rewards) => {
  const all = Object.values(estimateRewards(toNano(amount), rate));
  expect(all.map(({ value, precision }) => `${fromNano(value)}/${precision}`)).toEqual(rewards);
});

test('a top-up is set against the stake, if there is either', () => {
  // 100 earn 9, and the 50 on top add 4.5.
  const { current, after } = estimateTopUp(toNano('100'), toNano('50'), 0.09);
  expect([current.value, after?.value]).toEqual([toNano('9'), toNano('13.5')]);
  expect(estimateTopUp(0n, 0n, 0.09).after).toBeUndefined();
});
