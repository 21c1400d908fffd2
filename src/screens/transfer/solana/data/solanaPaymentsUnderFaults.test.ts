/*
 * Runs a seeded batch of Solana payments while the chosen faults strike, and expects no wrong
 * outcome among them.
 */
import { expect, test } from 'vitest';
import { paySolanaUnderFaults, SOLANA_FAULTS } from '@/testing/solanaPaymentsUnderFaults';

// Other mixes: SEED=7 COUNT=3000 FAULTS=liar,end RATE=0.5 vitest run solanaPaymentsUnderFaults
const { SEED = '1', COUNT = '200', FAULTS = '', RATE = '0.2' } = process.env;
const kinds = SOLANA_FAULTS.filter((fault) => !FAULTS || FAULTS.split(',').includes(fault));

test('no payment on Solana is lost, doubled or reported wrongly, whatever the nodes do', {
  timeout: 1_800_000,
}, async () => {
  const { counts, wrong } = await paySolanaUnderFaults({
    seed: Number(SEED),
    count: Number(COUNT),
    kinds,
    faultRate: Number(RATE),
  });
  if (COUNT !== '200') console.log(FAULTS || 'all', counts);
  expect(wrong, `seed ${SEED}`).toEqual([]);
  // A batch in which nothing was sent, nothing failed or no news came would prove little, so all
  // three keys must appear.
  expect(Object.keys(counts), `seed ${SEED}`).toEqual(expect.arrayContaining(['sent', 'failed', 'news']));
});
