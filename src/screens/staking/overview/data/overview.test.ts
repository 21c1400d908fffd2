/*
 * Checks the pure functions behind the list of pools and Home's section, without rendering
 * anything. Blocks are flattened to short lines of text and items to plain names, so that a
 * failure reads like the screen from top to bottom. The pools come from the real table, so the
 * expected names and their order depend on it.
 */
import { expect, test } from 'vitest';
import { knownNominatorPools } from '@/sync/parties/knownPools';
import type { StakingPoolMember } from '@/sync/staking/nominatorPool';
import { Address } from '@/ton/address';
import { poolBlocks } from './poolBlocks';
import { sectionItems, sectionTotal, withdrawalsOf } from './section';

const someone = new Address(0, new Uint8Array(32));

type Amounts = Partial<Omit<StakingPoolMember, 'pool'>>;

const nothing = { balance: 0n, pendingDeposit: 0n, pendingWithdraw: 0n, withdraw: 0n };
/**
 * The amounts are spread last, so a case names only those that differ from zero.
 */
const inPool = (pool: string, amounts?: Amounts): StakingPoolMember => ({ pool, ...nothing, ...amounts });

const families = {
  nominators: 'nominators: Nominators 1, Nominators 2',
  others: ['club: Club 1, Club 2', 'team: Team 1, Team 2', 'zadaduriz: Zadaduriz 1, Zadaduriz 2'],
};

// A number in brackets is the balance plus the pending deposit: 5n and 2n give "Nominators 1 (7)",
// and its 30n ready to withdraw is not counted. "Club 1" has only a ready withdrawal, so it is
// active without a number. With both clubs active, the club block disappears.
test.each<[string, { held?: Record<string, Amounts | 'unread'>; isTestnet?: boolean }, string[]]>([
  [
    'the recommended pool stands in its family too',
    {},
    ['best: Nominators 1', 'liquid', families.nominators, ...families.others],
  ],
  [
    "active pools keep the table's order, count what is being deposited, and stand nowhere else",
    {
      held: {
        'Zadaduriz 1': { balance: 90n, pendingWithdraw: 4n },
        'Club 1': { withdraw: 7n },
        'Club 2': { pendingDeposit: 1n },
        'Nominators 1': { balance: 5n, pendingDeposit: 2n, withdraw: 30n },
      },
    },
    [
      'active: Nominators 1 (7), Club 1, Club 2 (1), Zadaduriz 1 (90)',
      'liquid',
      'nominators: Nominators 2',
      'team: Team 1, Team 2',
      'zadaduriz: Zadaduriz 2',
    ],
  ],
  [
    'a pool that has not answered is in no block',
    { held: { 'Nominators 1': 'unread' } },
    ['liquid', 'nominators: Nominators 2', ...families.others],
  ],
  ['testnet has one family', { isTestnet: true }, ['best: Nominators 1', 'liquid', families.nominators]],
])('the list of pools: %s', (_name, { held = {}, isTestnet = false }, expected) => {
  const known = knownNominatorPools(isTestnet);
  // An empty array drops the pool from the records, which is how one that hasn't answered looks to
  // `poolBlocks`. Records follow the table's order, not that of `held`.
  const members = [...known].flatMap(([pool, { name }]) => (held[name] === 'unread' ? [] : inPool(pool, held[name])));
  // The first pool of the table plays the recommended one, which is why "best" is "Nominators 1"
  // in the cases.
  const lines = poolBlocks(members, [...known.keys()][0], known).map((block) => {
    if (block.kind === 'liquid') return block.kind;
    const rows = block.rows.map(({ pool, balance }) => known.get(pool)!.name + (balance ? ` (${balance})` : ''));
    return `${block.kind}: ${rows.join(', ')}`;
  });
  expect(lines).toEqual(expected);
});

const banners = ['banner', 'usde-banner'];
/**
 * "b" comes before "a" to show that the order of positions is kept, not sorted.
 */
const busy = [inPool('b', { balance: 40n, pendingDeposit: 1n, withdraw: 2n }), inPool('a', { balance: 100n })];

// After the name come the positions, the liquid balance, the USDe balance, the expected items and
// the expected total. In the last case 40n, 100n and 10n make 150n: the pending deposit, the ready
// withdrawal and the USDe are left out.
test.each<
  [string, StakingPoolMember[] | 'late' | undefined, bigint | undefined, bigint | undefined, string[], bigint?]
>([
  ['nothing anywhere', [], 0n, 0n, banners, 0n],
  ['only a ready withdrawal', [inPool('a', { withdraw: 5n })], 0n, 0n, banners, 0n],
  ['only a pending deposit', [inPool('a', { pendingDeposit: 5n })], 0n, 0n, [], 0n],
  ['positions unread', undefined, 0n, 0n, [], undefined],
  ['nothing, but only by the service', 'late', 0n, 0n, [], 0n],
  ['liquid pool unread', [], undefined, 0n, [], undefined],
  ['USDe unread', [], 0n, undefined, [], 0n],
  ['a card before the other answers', undefined, 10n, undefined, ['liquid'], undefined],
  ['only USDe', [], 0n, 3n, ['liquid-usde'], 0n],
  ['of everything', busy, 10n, 3n, ['b', 'a', 'liquid', 'liquid-usde'], 150n],
])("home's section: %s", (_name, told, liquid, usde, items, total) => {
  // "late" becomes an empty list that isn't sure, which must give no banners, though the total is
  // already 0n.
  const positions = told === 'late' ? [] : told;
  const stakes = { positions, isSure: Array.isArray(told), liquid, usde, isLeaving: false, offersUsde: true };
  expect(sectionItems(stakes).map((item) => (item.type === 'active' ? item.pool : item.type))).toEqual(items);
  expect(sectionTotal(stakes)).toBe(total);
});

test('nobody is invited while shares that went back are not yet paid, nor to what the list lacks', () => {
  const liquid = { balance: 0n, owner: '', master: '', code: '', pendingWithdrawals: { 7: '0' } };
  const usde = { balance: 0n, owner: someone, minter: someone, timeLocked: null };
  const lock = { balance: 5n, limit: 9n };
  // One request above zero is enough for the whole record to be returned, its zero entry included.
  const requests = { 7: '0', 8: '3' };
  const cases = [
    withdrawalsOf(undefined, null),
    withdrawalsOf(liquid, usde),
    withdrawalsOf({ ...liquid, pendingWithdrawals: requests }, { ...usde, timeLocked: lock }),
  ];
  expect(cases).toEqual([{}, {}, { requests, lock }]);
  // Every balance is a known zero here, so `isLeaving` alone keeps the banners away. With it off
  // and USDe not offered, only the TON banner remains.
  const none = { positions: [], isSure: true, liquid: 0n, usde: 0n, isLeaving: true, offersUsde: true };
  expect(sectionItems(none)).toEqual([]);
  expect(sectionItems({ ...none, isLeaving: false, offersUsde: false })).toEqual([{ type: 'banner' }]);
});
