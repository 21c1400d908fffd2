/*
 * Runs `migrate` on a local chain while its servers lag, answer with old states or lie, and checks
 * that coins left behind don't go unmentioned. A run fills some old wallets of a new key, picks
 * one trouble, migrates, ends the trouble and lets time pass before it compares balances. Findings
 * are collected over all runs, so a failure lists them together with the seed.
 */
import { afterEach, beforeEach, expect, test } from 'vitest';
import { forgetLastBlock, setStreamSilent } from '@/sync/blocks/lastBlock';
import { queryClient } from '@/sync/cache/queryClient';
import { oldWalletsOf } from '@/sync/chain/oldWallets';
import { mainnet, openPaymentRig, type PaymentRig, personOf } from '@/testing/paymentRig';
import { seededRandom } from '@/testing/seededRandom';
import { toNano } from '@/ton/coins';
import { WalletVersions } from '@/ton/wallets/versions';
import { pay } from '../../../../../localnet/ton/treasury';
import { migrate } from './migrate';

// More of them: SEED=7 COUNT=300 vitest run migrate.test
const { SEED = '1', COUNT = '25' } = process.env;
/**
 * The rig and the test draw from this one sequence. An added or moved draw shifts all later ones,
 * and a seed then no longer repeats its earlier case.
 */
const random = seededRandom(Number(SEED));
const oneOf = <Item>(items: readonly Item[]): Item => items[Math.floor(random() * items.length)]!;

let rig: PaymentRig;
beforeEach(async () => {
  rig = await openPaymentRig(random);
  setStreamSilent(mainnet);
});
// Returning the result of `close` lets Vitest wait for it before the next test.
afterEach(() => {
  queryClient.clear();
  forgetLastBlock();
  return rig.close();
});

/**
 * It holds forever, so an error at one wallet never keeps `migrate` from trying the next.
 */
const agreement = { age: () => 0, holds: () => true, throwIfOver() {}, onEnd: () => () => {} };

test('no old wallet keeps its coins in silence, whatever TON servers say', { timeout: 3_600_000 }, async () => {
  const wrong: string[] = [];
  let moved = 0;
  for (let run = 0; run < Number(COUNT); run++) {
    const { keys, wallet } = personOf(`old owner ${SEED} ${run}`, WalletVersions.v5R1);
    const old = oldWalletsOf(keys.publicKey).map(({ address }) => address);
    // About a tenth of the old wallets count as in use. Whether they are filled is drawn
    // separately, so some of them hold coins that must stay.
    const inUse = [wallet.address, ...old.filter(() => random() < 0.1)];
    const balanceOf = (address = wallet.address) => rig.chain.account(address).balance;
    const filled = old.filter(() => random() < 0.5);
    for (const to of filled) pay(rig.chain, { to, value: toNano('3') });
    await rig.pass(random() < 0.5 ? 2 : 30);

    const trouble = oneOf(['lag', 'old', 'lies']);
    if (trouble === 'lag') await rig.control.lag({ blocks: 4, share: oneOf([0.3, 1]) });
    if (trouble === 'old') rig.oldAnswers = { share: oneOf([0.1, 0.5]), blocks: oneOf([1, 10, 40]) };
    if (trouble === 'lies') rig.lies = oneOf([0.1, 0.3]);
    const { signal } = new AbortController();
    const facts = { keyPair: keys, agreement, destination: wallet.address, inUse, network: mainnet, signal };
    const host = { openTransfers: rig.openTransfers, client: () => rig.client, clock: rig.clock };
    const setbacks = await rig.run(migrate({ ...facts, onStep() {} }, host));
    // The trouble ends before the wait, so that transfers still under way can land and aren't
    // counted as coins left behind.
    rig.lies = 0;
    rig.oldAnswers = { share: 0, blocks: 0 };
    await rig.control.lag({ blocks: 0 });
    await rig.pass(400);

    const isKept = (address: (typeof old)[number]) => inUse.some((other) => other.equals(address));
    const left = filled.filter((address) => !isKept(address) && balanceOf(address) > 0n);
    const taken = filled.filter((address) => isKept(address) && balanceOf(address) < toNano('3'));
    // Filled wallets that were to be emptied and were. With 4 filled, 1 of them in use and 1 left,
    // `due` is 3 - 1 = 2.
    const due = filled.filter((address) => !isKept(address)).length - left.length;
    // More setbacks than wallets left are fine: a transfer of unknown outcome may have landed
    // after all.
    if (left.length > setbacks.length) wrong.push(`${run}: ${left.length} left, ${setbacks.length} said`);
    if (taken.length > 0) wrong.push(`${run}: ${taken.length} taken from wallets in use`);
    // Each wallet got 3 TON, and up to 0.1 of that may go on fees: for a `due` of 2 at least 5.8
    // must have arrived.
    if (balanceOf() < toNano('2.9') * BigInt(due)) wrong.push(`${run}: ${balanceOf()} came of ${due}`);
    moved += due;
  }
  expect(wrong, `seed ${SEED}`).toEqual([]);
  // Without this, a migration that moved nothing and reported every wallet would pass. On average
  // more than one wallet a run has to be emptied.
  expect(moved).toBeGreaterThan(Number(COUNT));
});
