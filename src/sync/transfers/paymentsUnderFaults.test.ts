import { expect, test } from 'vitest';
import { payUnderFaults } from '@/testing/paymentsUnderFaults';

// Another mix: SEED=7 vitest run paymentsUnderFaults
const seed = Number(process.env.SEED ?? 1);

// It takes 40 s on an idle machine, and many times that on a small or busy one. Work that never ends is caught by the rig.
const timeout = 1_800_000;

test('no payment is lost, doubled or reported wrongly, whatever the network does', { timeout }, async () => {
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
