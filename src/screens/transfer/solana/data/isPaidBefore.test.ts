/*
 * Pays a bill on a simulated chain, then asks `isPaidBefore` about it with other payers,
 * references, amounts, memos and tokens. Later steps make the nodes refuse or stall, to show which
 * answer is given when little or nothing can be read. The steps build on each other: they all look
 * back at the one payment made near the start.
 */
import { expect, test } from 'vitest';
import { openSolanaRig, orderOf, PROVIDER, PUBLIC, SOL, usdc } from '@/testing/solanaRig';
import { isPaidBefore } from './isPaidBefore';
import type { ShownOrder } from './signAndSend';
import { signAndSendSolanaOrder } from './signAndSend';

test("a wallet's second payment of a bill is noticed, but not its next bill at the same till", async () => {
  const rig = await openSolanaRig();
  const [me, friend, shop] = [rig.person(SOL), rig.person(SOL), rig.person(SOL)];
  const [till, coffee, cake] = [rig.person(), rig.person(), rig.person()].map(({ address }) => address);
  const bill = (reference: string[], amount = 1000n) => orderOf(shop.address, amount, { reference });
  // `coffee` stands on this bill alone, `till` on each bill of the shop.
  const first = [coffee!, till!];
  const isPaid = ({ address } = me, reference = first) => rig.run(isPaidBefore(bill(reference), address, rig.nodes));
  const pay = (amount?: bigint) => rig.run(signAndSendSolanaOrder(bill(first, amount), rig.signer(me)));

  // Without preflight, a payment of more than the wallet holds lands and fails. It carries the
  // same references, yet the bill isn't paid.
  rig.chain.skipsPreflight = true;
  expect((await pay(2n * SOL)).outcome).toMatchObject({ status: 'failed', hasLanded: true });
  expect(await isPaid()).toBe(false);
  await pay();
  // The friend shares no signature with the bill, `cake` has none at all, and without references
  // nothing is looked up.
  expect([await isPaid(), await isPaid(friend), await isPaid(me, [cake!, till!]), await isPaid(me, [])]).toEqual([
    true,
    false,
    false,
    false,
  ]);

  // The shop has one key for all its bills.
  const differs = async (rest: Partial<ShownOrder>) =>
    !(await rig.run(isPaidBefore({ ...bill([till!]), ...rest }, me.address, rig.nodes)));
  // With only the till's key, the contents decide: 1000 was paid without a memo, so 999 or a memo
  // makes it another bill.
  expect([await differs({}), await differs({ amount: 999n }), await differs({ comment: 'Cake' })]).toEqual([
    false,
    true,
    true,
  ]);
  expect(await differs({ token: usdc })).toBe(true);
  // One node can still read the transaction. Once neither can, the match by references alone
  // counts as paid.
  await rig.control.fault({ path: `${PROVIDER}getTransaction`, status: 429, times: Infinity });
  expect(await differs({ amount: 999n })).toBe(true);
  await rig.control.fault({ path: `${PUBLIC}getTransaction`, status: 429, times: Infinity });
  expect(await differs({ amount: 999n })).toBe(false);
  await rig.calm();

  // Finding no signature is an answer too, so the second node isn't asked.
  expect(await isPaid(me, [cake!, till!])).toBe(false);
  expect(rig.calls.filter((call) => call.startsWith('public'))).toEqual([]);
  const since = rig.chain.slot;
  // Each call now outlasts the time allowed. No signature has been found by then, so the answer is
  // false although the bill is paid.
  rig.beforeCall = () => rig.clock.wait(15_000);
  expect(await isPaid()).toBe(false);
  expect(rig.chain.slot - since).toBeLessThan(15);
  rig.beforeCall = undefined;

  // One node is enough to find the payment; with both refusing, nothing names the bill and the
  // answer is false.
  await rig.control.fault({ path: PROVIDER, status: 429, times: Infinity });
  expect(await isPaid()).toBe(true);
  await rig.control.fault({ path: PUBLIC, status: 429, times: Infinity });
  expect(await isPaid()).toBe(false);
  await rig.close();
});
