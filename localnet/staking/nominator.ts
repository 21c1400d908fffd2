/*
 * Plays a nominator pool, where each member has a position of four amounts and a history of
 * deposits, withdrawals and rewards. While a cycle runs the pool is locked: new money waits as a
 * pending deposit, and what can't be paid from it waits as a pending withdrawal. The end of the
 * cycle pays rewards, settles both and unlocks the pool. Messages come in through take, and the
 * get-methods read the same positions.
 */
import type { Address } from '@/ton/address';
import type { Script, Sending } from '../ton/scripted';
import { addressIn, int } from '../ton/stack';
import type { NetworkName } from '../world';
import { type Member, type NominatorPool, type Position, total } from './books';
import {
  type Arrival,
  DEPOSIT,
  demand,
  demandWithdrawPrice,
  depositPrice,
  type Place,
  receipt,
  receiving,
  WITHDRAW,
} from './receiving';

const GAS_LIMIT = 100_000n;
const cycleSeconds: Record<NetworkName, number> = { mainnet: 36 * 3600, testnet: 8 * 3600 };

/**
 * One object serves all strangers, so it must not be changed. A new member gets a copy of it.
 */
const noPosition: Readonly<Position> = { balance: 0n, pendingDeposit: 0n, pendingWithdraw: 0n, withdraw: 0n };

/**
 * Looks without creating a member, unlike memberOf, so a question or a refused message leaves no
 * empty entry in the books.
 */
export const positionOf = ({ members }: NominatorPool, address: Address): Readonly<Position> =>
  members.get(address.toRawString())?.position ?? noPosition;

/** All that a member may ask back. */
export const holdingOf = ({ balance, pendingDeposit, withdraw }: Position): bigint =>
  balance + pendingDeposit + withdraw;

export const isOpenTo = ({ permitted }: NominatorPool, address: Address): boolean =>
  !permitted || permitted.has(address.toRawString());

/** A stranger becomes a member. */
export function memberOf({ members }: NominatorPool, address: Address): Member {
  const key = address.toRawString();
  if (!members.has(key)) members.set(key, { position: { ...noPosition }, deposits: [], withdraws: [], rewards: [] });
  return members.get(key)!;
}

function deposit(pool: NominatorPool, { sender, value, time }: Arrival): Sending {
  const amount = value - depositPrice(pool.terms);
  demand(amount >= pool.terms.minStake, 'The stake is below the minimum');
  // Both demands precede memberOf, so a wallet that is turned away isn't entered as a member.
  demand(isOpenTo(pool, sender), 'This wallet is not permitted');
  const { position, deposits } = memberOf(pool, sender);
  position[pool.isLocked ? 'pendingDeposit' : 'balance'] += amount;
  deposits.push({ amount, time });
  return receipt(pool.terms, sender, 'deposited');
}

const lesser = (a: bigint, b: bigint) => (a < b ? a : b);

function withdraw(pool: NominatorPool, { sender, value, time }: Arrival, asked: bigint): Sending {
  demandWithdrawPrice(pool.terms, value);
  const holding = holdingOf(positionOf(pool, sender));
  // Zero asks for everything, the pending deposit and the withdrawable part included.
  const amount = asked || holding;
  demand(amount > 0n && amount <= holding, 'The member does not have that much');
  const { position, withdraws } = memberOf(pool, sender);
  let rest = amount;
  // The order spends idle money first and the working stake last; a locked balance isn't touched.
  // Take a locked pool with 2 withdrawable, 3 pending and 10 staked, asked for 8: it pays 2 and 3
  // now, and the remaining 3 become a pending withdrawal.
  for (const part of ['withdraw', 'pendingDeposit', 'balance'] as const) {
    const taken = part === 'balance' && pool.isLocked ? 0n : lesser(rest, position[part]);
    position[part] -= taken;
    rest -= taken;
  }
  // Repeated requests add up, but never beyond the balance. Without this limit the end of the
  // cycle could push the balance below zero.
  position.pendingWithdraw = lesser(position.pendingWithdraw + rest, position.balance);
  const paid = amount - rest;
  if (paid > 0n) withdraws.push({ amount: paid, time });
  return receipt(pool.terms, sender, rest > 0n ? 'delayed' : 'paid', paid);
}

function take(pool: NominatorPool, arrival: Arrival): Sending[] {
  const body = arrival.body.beginParse();
  const code = body.loadUint(32);
  demand(code === DEPOSIT || code === WITHDRAW, 'Unknown operation');
  demand(body.skip(64).loadCoins() === GAS_LIMIT, 'Wrong gas limit');
  // Null marks a deposit, because a zero is a valid withdrawal that asks for all.
  const asked = code === WITHDRAW ? body.loadCoins() : null;
  body.endParse();
  return [asked === null ? deposit(pool, arrival) : withdraw(pool, arrival, asked)];
}

/** Pays each stake its reward, settles what waited, and opens the pool. */
export function endCycle(pool: NominatorPool, reward: bigint, time: number): void {
  for (const { position, rewards } of pool.members.values()) {
    // The reward is an amount for each member, not a sum to be shared out by stake. Money that was
    // only pending earns nothing in this cycle.
    if (position.balance > 0n && reward > 0n) {
      position.balance += reward;
      rewards.push({ amount: reward, time });
    }
    // This runs after the reward, so that the stake earns on what is about to leave. With 10
    // staked, a reward of 1, 3 pending in and 4 pending out, the balance becomes 10 and 4 become
    // withdrawable.
    position.balance += position.pendingDeposit - position.pendingWithdraw;
    position.withdraw += position.pendingWithdraw;
    position.pendingDeposit = position.pendingWithdraw = 0n;
  }
  pool.isLocked = false;
}

export function startCycle(pool: NominatorPool, time: number): void {
  pool.isLocked = true;
  pool.cycleStart = time;
}

export const nominatorScript = (place: Place, pool: NominatorPool): Script => ({
  receive: receiving(place, (arrival) => take(pool, arrival)),
  methods: {
    // A stranger or an unreadable address gets four zeros, not an error.
    get_member([who]) {
      const address = addressIn(who);
      const position = address ? positionOf(pool, address) : noPosition;
      return [position.balance, position.pendingDeposit, position.pendingWithdraw, position.withdraw].map(int);
    },
    get_params() {
      const { minStake, depositFee, withdrawFee, poolFee, receiptPrice } = pool.terms;
      return [true, true, minStake, depositFee, withdrawFee, poolFee, receiptPrice].map(int);
    },
    get_staking_status() {
      const { isLocked, cycleStart, members } = pool;
      // Only staked balances count as sent, and only during a cycle; pending deposits are left
      // out.
      const sent = isLocked ? total([...members.values()].map(({ position }) => position.balance)) : 0n;
      return [cycleStart, cycleStart + cycleSeconds[place.network], sent, false, false, isLocked, isLocked].map(int);
    },
  },
});
