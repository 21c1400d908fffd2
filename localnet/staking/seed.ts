/*
 * Gives the sample wallet something to show: cycles and rounds start at the present on both
 * networks, stakes and a jetton amount go through the control calls, and one mainnet pool member's
 * history is then written directly. `now` is read once, so all these times count from the same
 * moment.
 */
import { toNano } from '@/ton/coins';
import type { Control } from '../control';
import { sampleWallets } from '../people';
import type { World } from '../world';
import { total } from './books';
import { memberOf, startCycle } from './nominator';
import { booksOf } from './pools';
import { usdeAccounts } from './usde';

const DAY = 86_400;

/** The stakes of the sample phrase's V4 wallet. They make no transaction on it. Cycles and rounds begin now. */
export async function seedStaking(world: World, control: Control): Promise<void> {
  const now = world.now();
  for (const network of ['mainnet', 'testnet'] as const) {
    const { nominators, liquid } = booksOf(world, network);
    for (const pool of nominators) startCycle(pool, now);
    liquid.roundStart = now;
  }

  const owner = sampleWallets.v4R2.wallet.address;
  const address = owner.toString();
  await control.stake({ address, pool: 'zadaduriz1', amount: `${toNano('40')}` });
  await control.stake({ address, pool: 'liquid', amount: `${toNano('10')}` });
  await control.fund({ address, jetton: usdeAccounts.mainnet.minter.toString(), amount: '500000000' });

  // Looked up after the awaited stakes, so what is assigned below replaces whatever they left in
  // these fields.
  const member = memberOf(booksOf(world, 'mainnet').nominators[1]!, owner);
  const entry = (daysAgo: number, amount: bigint) => ({ amount, time: now - Math.round(daysAgo * DAY) });
  // A little uneven, and more since the second deposit.
  member.rewards = Array.from({ length: 30 }, (_, day) =>
    entry(29.5 - day, BigInt((day < 12 ? 40 : 62) + ((day * 7) % 9)) * 100_000n),
  );
  member.deposits = [entry(31, toNano('70')), entry(18, toNano('45'))];
  member.position.balance = toNano('100');
  // The withdrawal is derived so that the history adds up to the balance: deposits of 115 and
  // rewards of 0.1716 less the 100 that remain give 15.1716.
  const brought = total([...member.deposits, ...member.rewards].map(({ amount }) => amount));
  member.withdraws = [entry(0.4, brought - member.position.balance)];
}
