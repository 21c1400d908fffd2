/*
 * Answers for the elector account from TypeScript: its data and get-methods are computed from the
 * time and one list of validators, and no stake is recorded here. Rounds come from `./config`, so
 * the elector and the network configuration agree on when each begins and ends. `openElector` puts
 * the account and its script on a chain.
 */
import { beginCell } from '@/ton/cell/Builder';
import type { Cell } from '@/ton/cell/Cell';
import { bytes } from '@/ton/tlb/codecs';
import { Dictionary } from '@/ton/tlb/dictionary';
import type { TupleItem } from '@/ton/tlb/stack';
import type { Chain } from './chain';
import { electorAddress, openElection, previousRound, type Round, roundAt } from './config';
import { type Script, scriptedCode } from './scripted';
import { int } from './stack';
import { totalStake, type Validator, validators, written } from './validators';

const MIN_STAKE = 300_000n * 10n ** 9n;
/** What a round's validators earn together, as a share of their stakes. */
const BONUS_SHARE = 10_000n;

/**
 * Ends every list, so an empty list is this null itself, and [a, b] becomes (a, (b, null)).
 */
const nothing: TupleItem = { type: 'null' };

/** Pairs of an item and the rest, as contracts keep lists. */
const list = (items: TupleItem[]): TupleItem =>
  items.reduceRight((rest, item) => ({ type: 'tuple', items: [item, rest] }), nothing);

function byKey(store: (validator: Validator) => (builder: ReturnType<typeof beginCell>) => void) {
  const all = new Dictionary(
    bytes(32),
    written<Validator>((validator, builder) => builder.storeWritable(store(validator))),
  );
  for (const validator of validators) all.set(validator.publicKey, validator);
  return all;
}

/**
 * One dictionary serves every held round, since each has the same validators and stakes.
 */
const frozen = byKey(({ account, weight, stake }) => (builder) => {
  builder.storeBytes(account).storeUint(weight, 64).storeCoins(stake).storeBit(0);
});

const participants = byKey(({ account, stake, adnl }) => (builder) => {
  builder.storeCoins(stake).storeUint(0, 32).storeUint(0x10000, 32).storeBytes(account).storeBytes(adnl);
});

/** Rounds whose stakes the elector still holds. */
function heldRounds(time: number): Round[] {
  const round = roundAt(time);
  // Stakes stay held for `stakeHeldFor` seconds after their round ends, so the previous round is
  // listed only early in the current one. One step back is enough while that time is no longer
  // than a round.
  const before = previousRound(round);
  return before.unfreezeAt > time ? [round, before] : [round];
}

/** What a round has earned by this time. */
export const bonusesOf = (round: Round, time: number): bigint => {
  // Earnings stop growing at the round's end, though the round stays listed until its stakes are
  // released.
  const passed = BigInt(Math.min(time, round.until) - round.since);
  // Multiplying comes first because bigint division drops the fraction: `passed` over the length
  // would be 0 until the round ends. Halfway through, the result is a 20,000th of the total stake.
  return (totalStake * passed) / BigInt(round.until - round.since) / BONUS_SHARE;
};

function electorData(time: number): Cell {
  const election = openElection(time);
  if (!election) return beginCell().storeBit(0).endCell();
  const open = beginCell()
    .storeUint(election.round.since, 32)
    .storeUint(election.endsAt, 32)
    .storeCoins(MIN_STAKE)
    .storeCoins(totalStake)
    .storeWritable((builder) => participants.store(builder))
    .endCell();
  return beginCell().storeBit(1).storeRef(open).endCell();
}

const elector: Script = {
  data: electorData,
  methods: {
    compute_returned_stake: () => [int(0)],
    active_election_id: (_args, _state, time) => [int(openElection(time)?.round.since ?? 0)],
    past_elections_list: (_args, _state, time) => [
      list(
        heldRounds(time).map(({ since, unfreezeAt, stakeHeldFor }) => ({
          type: 'tuple',
          items: [int(since), int(unfreezeAt), int(0), int(stakeHeldFor)],
        })),
      ),
    ],
    // Readers go by position: here the holding time comes third and the zero fourth, the other way
    // round than in `past_elections_list`.
    past_elections: (_args, _state, time) => [
      list(
        heldRounds(time).map((round) => ({
          type: 'tuple',
          items: [
            int(round.since),
            int(round.unfreezeAt),
            int(round.stakeHeldFor),
            int(0),
            { type: 'cell', cell: frozen.toCell()! },
            int(totalStake),
            int(bonusesOf(round, time)),
            nothing,
          ],
        })),
      ),
    ],
    list_complaints: () => [nothing],
  },
};

export function openElector(chain: Chain): void {
  chain.put({ address: electorAddress, code: scriptedCode, data: electorData(0), balance: totalStake }, elector);
}
