/*
 * Runs the getters of `ElectorContract` against hand-made answers, without a network. Getters that
 * read a stack get a stub from `answering`, which returns one prepared item and notes each
 * request; `getElectionEntities` reads stored data, so it gets a stub from `storing`. Keys are
 * built in two forms, as bytes by `key` and as numbers by `keyNumber`, and the two must stay in
 * step for the expectations to hold. The number 99 marks stack items that the contract's reader
 * skips.
 */
import { expect, test } from 'vitest';
import { Address } from '../address';
import { beginCell } from '../cell/Builder';
import { Cell } from '../cell/Cell';
import type { ContractProvider, ContractState } from '../client/provider.types';
import { type Codec, uintBig } from '../tlb/codecs';
import { Dictionary } from '../tlb/dictionary';
import { type TupleItem, TupleReader } from '../tlb/stack';
import { ElectorContract } from './elector';

const int = (value: number | bigint): TupleItem => ({ type: 'int', value: BigInt(value) });
const tuple = (...items: TupleItem[]): TupleItem => ({ type: 'tuple', items });
/**
 * Nests from the right: `list(a, b)` becomes (a, (b, null)), and no items at all give a bare null.
 */
const list = (...items: TupleItem[]): TupleItem =>
  items.reduceRight<TupleItem>((rest, item) => tuple(item, rest), { type: 'null' });

const elector = ElectorContract.create();
/**
 * Filling starts at index 1, so the first byte stays 0 and a conversion that drops leading zeros
 * would show.
 */
const key = (byte: number) => new Uint8Array(32).fill(byte, 1);
/**
 * The number for the same 32 bytes: a zero byte, then 31 times the given one. `padStart` writes 1
 * as 01; with a single digit the number would be too short to match.
 */
const keyNumber = (byte: number) => BigInt(`0x00${byte.toString(16).padStart(2, '0').repeat(31)}`);
const master = (byte: number) => new Address(-1, key(byte));

/** An elector that gives one item, whatever it is asked. */
function answering(item: TupleItem) {
  const asked: [string, TupleItem[]][] = [];
  const provider = {
    get: async (name: string, args: TupleItem[]) => {
      asked.push([name, args]);
      return { stack: new TupleReader([item]) };
    },
  } as unknown as ContractProvider;
  return { provider, asked };
}

function storing(data: Cell | null) {
  // Without data the account counts as `uninit`, which the getter answers with an error.
  const state: ContractState['state'] = data ? { type: 'active', code: null, data: data.toBoc() } : { type: 'uninit' };
  return { getState: async () => ({ state }) } as unknown as ContractProvider;
}

/**
 * Writes only. The dictionaries are stored with it and read back by the contract's own codecs, so
 * `load` is a dummy.
 */
const writer = (store: Codec<number>['store']): Codec<number> => ({ store, load: () => 0 });

test('a returned stake is asked for by the account id, and on the masterchain only', async () => {
  const { provider, asked } = answering(int(5));
  expect(await elector.getReturnedStake(provider, master(1))).toBe(5n);
  expect(asked).toEqual([['compute_returned_stake', [int(keyNumber(1))]]]);
  await expect(elector.getReturnedStake(provider, new Address(0, key(1)))).rejects.toThrow(
    'Only masterchain addresses could have stake',
  );
  // Still one request: the address on workchain 0 is refused before the provider is asked.
  expect(asked).toHaveLength(1);
});

test('past elections', async () => {
  const short = answering(list(tuple(int(1), int(2), int(99), int(3)), tuple(int(4), int(5), int(99), int(6))));
  expect(await elector.getPastElectionsList(short.provider)).toEqual([
    { id: 1, unfreezeAt: 2, stakeHeld: 3 },
    { id: 4, unfreezeAt: 5, stakeHeld: 6 },
  ]);

  // The value given to `set` is just a seed: 1 becomes a record with the account id `key(1)`,
  // weight 8 and stake 9. The contract's reader leaves the closing bit unread.
  const frozen = new Dictionary(
    uintBig(256),
    writer((byte, builder) => builder.storeBytes(key(byte)).storeUint(8, 64).storeCoins(9).storeBit(0)),
  )
    .set(keyNumber(7), 1)
    .set(keyNumber(8), 2);
  const cell: TupleItem = { type: 'cell', cell: frozen.toCell()! };
  const whole = answering(list(tuple(int(1), int(2), int(3), int(99), cell, int(100), int(11))));
  const [election] = await elector.getPastElections(whole.provider);
  expect(election).toMatchObject({ id: 1, unfreezeAt: 2, stakeHeld: 3, totalStake: 100n, bonuses: 11n });
  expect([...election!.frozen]).toEqual([
    [keyNumber(7).toString(), { address: master(1), weight: 8n, stake: 9n }],
    [keyNumber(8).toString(), { address: master(2), weight: 8n, stake: 9n }],
  ]);
});

test('the open election comes out of the stored data', async () => {
  const participants = new Dictionary(
    uintBig(256),
    writer((byte, builder) =>
      builder
        .storeCoins(7)
        .storeUint(0, 64)
        .storeBytes(key(byte))
        .storeBytes(key(byte + 1)),
    ),
  );
  // Builds the cells anew on each call, so the same election is stored first without participants
  // and then with one.
  const stored = () => {
    const election = beginCell().storeUint(20, 32).storeUint(10, 32).storeCoins(3).storeCoins(4);
    participants.store(election);
    return storing(beginCell().storeBit(1).storeRef(election.endCell()).storeUint(0, 8).endCell());
  };
  const wanted = { startWorkTime: 20, endElectionsTime: 10, minStake: 3n, allStakes: 4n };
  expect(await elector.getElectionEntities(stored())).toEqual({ ...wanted, entities: [] });
  // Seed 5 gives the account id `key(5)` and, one higher, the adnl `key(6)`.
  participants.set(keyNumber(1), 5);
  expect(await elector.getElectionEntities(stored())).toEqual({
    ...wanted,
    entities: [{ pubkey: key(1), stake: 7n, address: master(5), adnl: key(6) }],
  });
  // The first of these nine zero bits says that no election follows, which gives null; an account
  // without data throws instead.
  expect(await elector.getElectionEntities(storing(beginCell().storeUint(0, 9).endCell()))).toBeNull();
  await expect(elector.getElectionEntities(storing(null))).rejects.toThrow('Unexpected error');
});

test('the active election', async () => {
  expect(await elector.getActiveElectionId(answering(int(0)).provider)).toBeNull();
  expect(await elector.getActiveElectionId(answering(int(1700000000)).provider)).toBe(1700000000);
});

test('complaints keep leading zeros of keys', async () => {
  const description: TupleItem = { type: 'cell', cell: Cell.EMPTY };
  const complaint = tuple(int(keyNumber(1)), description, int(2), int(3), int(keyNumber(4)), int(5), int(6), int(7));
  // Each list item is a pair of id and status, and the status holds the complaint, the votes as a
  // list of their own, the set id and the remaining weight.
  const { provider } = answering(list(tuple(int(1), tuple(complaint, list(int(8), int(9)), int(10), int(11)))));
  expect(await elector.getComplaints(provider, 1)).toEqual([
    {
      id: 1n,
      publicKey: key(1),
      createdAt: 2,
      severity: 3n,
      rewardAddress: master(4),
      paid: 5n,
      suggestedFine: 6n,
      suggestedFinePart: 7n,
      votes: [8, 9],
      vsetId: 10n,
      remainingWeight: 11n,
    },
  ]);
  // An empty list arrives as a bare null and must give no complaints, not an error.
  expect(await elector.getComplaints(answering({ type: 'null' }).provider, 1)).toEqual([]);
});
