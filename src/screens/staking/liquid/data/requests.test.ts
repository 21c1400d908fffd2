/*
 * Pins down how requests are split by round, how long a waiting one has to wait, and what the
 * ready sum is.
 */
import { expect, test } from 'vitest';
import { sortRequests } from './requests';

const roundEnd = 1_000_000;

// A request of round 100 is due in round 103. In round 100 that means the end of the current round
// plus two full ones, in round 102 just the end of the current one.
test.each([
  [100, false, roundEnd + 2 * 66_960],
  [101, true, roundEnd + 7200],
  [102, false, roundEnd],
])('in round %i (testnet: %s) a request of round 100 waits until %i', (roundId, isTestnet, pendingUntil) => {
  expect(sortRequests({ 100: '5' }, { roundId, roundEnd }, isTestnet)).toEqual({
    pending: [{ round: 100, amount: 5n, pendingUntil }],
    ready: undefined,
  });
});

test('requests that are three rounds old make one sum, and the others stand in the order of their rounds', () => {
  const requests = { 101: '0', 96: '1250', 99: '7', 98: '250' };
  const { pending, ready } = sortRequests(requests, { roundId: 101, roundEnd }, false);
  expect([pending.map(({ round }) => round), ready]).toEqual([[99, 101], 1500n]);
  // A ready request of zero gives 0n, as undefined would mean that there is none.
  expect(sortRequests({ 98: '0' }, { roundId: 101, roundEnd }, false).ready).toBe(0n);
});
