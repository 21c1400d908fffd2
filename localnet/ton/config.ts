import type { Address } from '@/ton/address';
import { Cell } from '@/ton/cell/Cell';
import { configParse15 } from '@/ton/config/electionTimes';
import { configParseMasterAddressRequired } from '@/ton/config/masterAddress';
import { configParse17 } from '@/ton/config/stakeLimits';
import { configParse16 } from '@/ton/config/validatorCounts';
import { int, ref } from '@/ton/tlb/codecs';
import { Dictionary } from '@/ton/tlb/dictionary';
import { networkConfig } from './emulator';
import { validatorSetCell } from './validators';

const given = new Dictionary(int(32), ref, Cell.fromBase64(networkConfig));
const parameter = (id: number) => given.get(id)!.beginParse();

export const configAddress = configParseMasterAddressRequired(parameter(0));
export const electorAddress = configParseMasterAddressRequired(parameter(1));
export const dnsRootAddress: Address = configParseMasterAddressRequired(parameter(4));

export const electionTimes = configParse15(parameter(15));
export const validatorCounts = configParse16(parameter(16));
export const stakeLimits = configParse17(parameter(17));

/** A term of the validators. Terms follow one another without a gap, so the time alone tells which one it is. */
export interface Round {
  /** Unix seconds; the elector names an election by the start of its round. */
  since: number;
  until: number;
  unfreezeAt: number;
  stakeHeldFor: number;
}

export function roundAt(time: number): Round {
  const since = time - (time % electionTimes.validatorsElectedFor);
  const until = since + electionTimes.validatorsElectedFor;
  return { since, until, unfreezeAt: until + electionTimes.stakeHeldFor, stakeHeldFor: electionTimes.stakeHeldFor };
}

export const previousRound = ({ since }: Round): Round => roundAt(since - 1);
const nextRound = ({ until }: Round): Round => roundAt(until);

/** The round whose election is open, and when that ends. */
export function openElection(time: number): { round: Round; endsAt: number } | null {
  const round = nextRound(roundAt(time));
  const startsAt = round.since - electionTimes.electorsStartBefore;
  const endsAt = round.since - electionTimes.electorsEndBefore;
  return startsAt <= time && time < endsAt ? { round, endsAt } : null;
}

/** The configuration at a time: the network's own, and the validators of the round. With ids, only those parameters. */
export function configCell(time: number, ids?: number[]): Cell {
  const round = roundAt(time);
  const next = nextRound(round);
  const elected = time >= next.since - electionTimes.electorsEndBefore;
  const all = new Dictionary(int(32), ref, given.toCell())
    .set(32, validatorSetCell(previousRound(round)))
    .set(34, validatorSetCell(round));
  if (elected) all.set(36, validatorSetCell(next));
  if (!ids) return all.toCell()!;
  const some = new Dictionary(int(32), ref);
  for (const id of ids) {
    const value = all.get(id);
    if (value) some.set(id, value);
  }
  return some.toCell() ?? Cell.EMPTY;
}
