/*
 * Answers staking questions over HTTP: the state of the validators' elections, a pool's yield and
 * a nominator's history. The status routes are built from the time of the chain's newest block,
 * while the two pool routes read the same books that the pool scripts change. An unknown pool or
 * member gets an empty answer, not an error. Nothing here writes to the books, and the service has
 * no state of its own.
 */
import { z } from 'zod';
import { readAddress, readBody } from '../requests';
import { type Call, service } from '../service';
import type { NetworkName } from '../world';
import { type Entry, total } from './books';
import { networkStatus } from './elections';
import { booksOf } from './pools';

const DAY = 86_400;
/** Percent: what the newest finished round comes to in a year. */
const GLOBAL_APY = 2.42891;

const periodDays = { week: 7, month: 30, year: 365 };
const period = z.enum(['week', 'month', 'year']);
const poolQuestion = z.object({ address: z.string(), fixedPeriod: z.literal('week') });
const memberQuestion = z.object({ pool: z.string(), addr: z.string(), fixedPeriod: period.optional() });

const dateOf = (time: number) => new Date(time * 1000).toISOString();
const sumOf = (entries: Entry[]) => total(entries.map(({ amount }) => amount));
/**
 * The map makes a new array, so the reverse leaves the books in their own oldest-first order.
 */
const newestFirst = (entries: Entry[], more = {}) =>
  entries.map(({ amount, time }) => ({ amount, time: dateOf(time), ...more })).reverse();

const status =
  (network: NetworkName) =>
  ({ world }: Call<null>) => ({ status: { data: networkStatus(world.ton[network].newest.time) } });

/** Follows the pools, and answers what the chain can't answer cheaply. */
export const indexer = service({
  name: 'indexer',
  host: 'indexer',
  state: () => null,
  routes: {
    'GET /status/': status('mainnet'),
    'GET /status/testnet': status('testnet'),
    'POST /indexer/pool/apy': (call) => {
      const { address, network } = readAddress(readBody(poolQuestion, call).address);
      const { nominators, liquid } = booksOf(call.world, network);
      const pool = [...nominators, liquid].find((one) => one.address.equals(address));
      if (!pool) return [];
      // Seven entries, oldest first: day 0 is six days ago and day 6 is now. The pool fee counts
      // in hundredths of a percent, so a fee of 1000 leaves 2.42891 * 0.9, told as "2.18602".
      return Array.from({ length: periodDays.week }, (_, day) => ({
        poolApy: (GLOBAL_APY * (1 - pool.terms.poolFee / 10_000)).toFixed(5),
        globalApy: `${GLOBAL_APY}`,
        time: dateOf(call.world.now() - (periodDays.week - 1 - day) * DAY),
      }));
    },
    'POST /indexer/nominator': (call) => {
      const { pool, addr, fixedPeriod } = readBody(memberQuestion, call);
      const { address, network } = readAddress(pool);
      const member = booksOf(call.world, network)
        .nominators.find((one) => one.address.equals(address))
        ?.members.get(readAddress(addr).address.toRawString());
      if (!member) return { nominator: null };
      // The period narrows only the profits and their sum. Deposits, withdrawals and the overall
      // profit cover the whole history. Without a period the start is 0, and the sum for the
      // timespan is null.
      const since = fixedPeriod ? call.world.now() - periodDays[fixedPeriod] * DAY : 0;
      const rewards = member.rewards.filter(({ time }) => time > since);
      return {
        nominator: {
          profitByTimespan: fixedPeriod ? sumOf(rewards) : null,
          profitAmount: sumOf(member.rewards),
          totalDepositAmount: sumOf(member.deposits),
          totalWithdrawAmount: sumOf(member.withdraws),
          deposits: newestFirst(member.deposits, { trigger: 'payload' }),
          withdraws: newestFirst(member.withdraws, { trigger: 'payload' }),
          profits: newestFirst(rewards),
        },
      };
    },
  },
});
