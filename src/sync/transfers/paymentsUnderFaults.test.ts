import { expect, test } from 'vitest';
import { payUnderFaults } from '../../../e2e/support/paymentsUnderFaults';

// Another mix: SEED=7 vitest run paymentsUnderFaults
const seed = Number(process.env.SEED ?? 1);

test('no payment is lost, doubled or reported wrongly, whatever the network does', { timeout: 600_000 }, async () => {
  const { counts, wrong } = await payUnderFaults({ seed, count: 300 });

  expect(wrong, `seed ${seed}`).toEqual([]);
  expect(Object.keys(counts), `seed ${seed}`).toEqual(
    expect.arrayContaining([
      'sent',
      'sent: with missing messages',
      'unknown',
      'lapsed',
      'notSent: failed',
      'notSent: replaced',
      'notSent: expired',
      'notSent: refused',
      'signing refused: earlierOpen',
    ]),
  );
});
