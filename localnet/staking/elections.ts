import { Address } from '@/ton/address';
import { toBase64, toHex } from '@/ton/bytes';
import { electionTimes, openElection, previousRound, roundAt, stakeLimits, validatorCounts } from '../ton/config';
import { bonusesOf } from '../ton/elector';
import { totalStake, validators } from '../ton/validators';

const KNOWN_ROUNDS = 12;
const ROUNDS_IN_STATUS = 5;
/** Older rounds paid better than the last, so that a reader of the wrong one shows another yield. */
const OLDER_SHARE = 8000n;

/** The last rounds, newest first: the running one, then the finished ones. */
export function electionsAt(time: number) {
  const rounds = [roundAt(time)];
  while (rounds.length < KNOWN_ROUNDS) rounds.push(previousRound(rounds.at(-1)!));
  return rounds.map((round, age) => ({
    id: round.since,
    unfreezeAt: round.unfreezeAt,
    stakeHeld: round.stakeHeldFor,
    totalStake,
    bonuses: age < 2 ? bonusesOf(round, time) : totalStake / OLDER_SHARE,
  }));
}

const addressOf = (account: Uint8Array) => new Address(-1, account).toString();

/** What the configuration and the elector say at this time, in one record. */
export function networkStatus(time: number) {
  const round = roundAt(time);
  const byKey = [...validators].sort((a, b) => (toHex(a.publicKey) < toHex(b.publicKey) ? -1 : 1));
  return {
    validationFrom: round.since,
    validationUntil: round.until,
    validators: validators.map(({ weight, adnl, stake, account }, key) => ({
      key,
      weight,
      adnl: toHex(adnl),
      stake,
      address: addressOf(account),
    })),
    electorsEndBefore: electionTimes.electorsEndBefore * 1000,
    electorsStartBefore: electionTimes.electorsStartBefore * 1000,
    validatorsElectedFor: electionTimes.validatorsElectedFor * 1000,
    startWorkTime: round.since * 1000,
    stakeHeldFor: electionTimes.stakeHeldFor,
    minStake: stakeLimits.minStake,
    maxStake: stakeLimits.maxStake,
    bonuses: bonusesOf(round, time),
    ...validatorCounts,
    electionEntities: (openElection(time) ? byKey : []).map(({ publicKey, stake, account, adnl }) => ({
      key: toBase64(publicKey),
      amount: stake,
      address: addressOf(account),
      adnl: toHex(adnl),
    })),
    complaints: [],
    electionsHistory: electionsAt(time).slice(0, ROUNDS_IN_STATUS),
  };
}
