/*
 * Gets the state of the network's elections and validators in one shape, whichever source it comes
 * from. The indexer is asked first; if that fails in any way, the same object is put together from
 * the chain's config, the elector contract and a second service that keeps past elections. The
 * schema of the indexer's answer also defines the type, so the fallback has to match its units and
 * its order. Components read the result through a cached query.
 */
import { queryOptions, useQuery } from '@tanstack/react-query';
import { z } from 'zod';
import { type Network, networkName, useNetwork } from '@/core/network';
import { getFromService } from '@/core/service/serviceApi';
import { queries } from '@/sync/cache/queries';
import { tonClient } from '@/sync/chain/clients';
import { bigAmount, halfHourly } from '@/sync/staking/fields';
import { toBase64, toHex } from '@/ton/bytes';
import type { TonClient4 } from '@/ton/client/TonClient4';
import { configParse15 } from '@/ton/config/electionTimes';
import { loadConfigParamsAsSlice } from '@/ton/config/params';
import { configParse17 } from '@/ton/config/stakeLimits';
import { configParse16 } from '@/ton/config/validatorCounts';
import { configParseValidatorSet, type ValidatorSet } from '@/ton/config/validatorSet';
import { ElectorContract, type PastElection } from '@/ton/contracts/elector';
import { askIndexer } from './indexer';

/**
 * Accepts a whole number besides what `bigAmount` takes, and gives a bigint. The check stands
 * before the conversion because `BigInt` throws on a fraction.
 */
const nanotons = z.union([bigAmount, z.number().refine(Number.isInteger).transform(BigInt)]);

/**
 * Has no id: the indexer's history adds one to the schema, and `fetchElections` adds the one it
 * asked by.
 */
const electionSchema = z.object({
  /** Unix seconds. */
  unfreezeAt: z.number(),
  stakeHeld: z.number(),
  bonuses: nanotons,
  totalStake: nanotons,
});

const statusSchema = z.object({
  /** Unix seconds. */
  validationFrom: z.number(),
  validationUntil: z.number(),
  validators: z.array(
    z.object({
      key: z.number(),
      weight: z.string(),
      adnl: z.string().nullable(),
      stake: nanotons,
      address: z.string(),
    }),
  ),
  /** These four in milliseconds. */
  electorsEndBefore: z.number(),
  electorsStartBefore: z.number(),
  validatorsElectedFor: z.number(),
  startWorkTime: z.number(),
  /** Seconds. */
  stakeHeldFor: z.number(),
  minStake: nanotons,
  maxStake: nanotons,
  bonuses: nanotons,
  minValidators: z.number(),
  maxValidators: z.number(),
  maxMainValidators: z.number(),
  electionEntities: z.array(z.object({ key: z.string(), amount: nanotons, address: z.string(), adnl: z.string() })),
  complaints: z.array(z.unknown()),
  /** Newest first. An election's id is the Unix second at which its validators began. */
  electionsHistory: z.array(electionSchema.extend({ id: z.number() })),
});

/** The state of the network's elections. */
export type StakingStatus = z.infer<typeof statusSchema>;

/**
 * Sets no timeout, so the default of `askIndexer`, 10 seconds, is how long a silent indexer can
 * hold up the fallback.
 */
export async function fetchIndexedStatus({ isTestnet }: Network): Promise<StakingStatus> {
  const { status } = await askIndexer(
    `/status/${isTestnet ? 'testnet' : ''}`,
    z.object({ status: z.object({ data: statusSchema }) }),
    { failed: 'Failed to fetch staking status', invalid: 'Invalid staking status' },
  );
  return status.data;
}

/** From the indexer or, when that fails, from the chain. */
export const fetchStakingStatus = (client: TonClient4, network: Network): Promise<StakingStatus> =>
  fetchIndexedStatus(network).catch(async () =>
    fetchStakingStatusV4(client, (await client.getNewestBlock()).seqno, 5, network),
  );

/** The last `count` elections, oldest first. */
export async function fetchElections(
  count: number,
  { isTestnet }: Network,
): Promise<StakingStatus['electionsHistory']> {
  const base = `/net/${isTestnet ? 'sandbox' : 'mainnet'}/elections`;
  // The list gives ids alone, so each election takes a request of its own, and one that fails
  // rejects them all. Taking the last ones relies on the service listing the oldest first. `count`
  // must be at least 1, since `slice(-0)` keeps the whole list.
  const { elections } = await getFromService(`${base}/latest`, z.object({ elections: z.array(z.number()) }));
  const one = z.object({ election: electionSchema });
  return Promise.all(
    elections.slice(-count).map(async (id) => ({ id, ...(await getFromService(`${base}/${id}`, one)).election })),
  );
}

/**
 * The fallback. `seqno` fixes the block of the config; the calls to the elector are given none.
 * The history comes from the service, so this fails too when that can't be reached.
 */
export async function fetchStakingStatusV4(
  client: TonClient4,
  seqno: number,
  electionsCount: number,
  network: Network,
): Promise<StakingStatus> {
  const elector = client.open(ElectorContract.create());
  const [{ config }, open, past, history] = await Promise.all([
    client.getConfig(seqno, [15, 16, 17, 34]),
    elector.getElectionEntities(),
    elector.getPastElections(),
    fetchElections(electionsCount, network),
  ]);
  // Holds the four params asked for above. One more to parse has to be added to that request as
  // well.
  const params = loadConfigParamsAsSlice(config.cell);
  const times = configParse15(params.get(15));
  const { minStake, maxStake } = configParse17(params.get(17));
  const set = configParseValidatorSet(params.get(34));
  if (!set) throw new Error('The chain names no validators');
  // The election that chose the present validators has their starting second as its id. If the
  // elector no longer lists it, the validators are left empty and the bonuses are 0n, while the
  // rest is still filled in.
  const running = past.find(({ id }) => id === set.timeSince);
  // The config counts in seconds and the schema wants four of these in milliseconds, so 65,536
  // becomes 65,536,000. `stakeHeldFor` stays in seconds. The history is turned round because it
  // arrives oldest first.
  return {
    validationFrom: set.timeSince,
    validationUntil: set.timeUntil,
    validators: running ? validatorsOf(set, running) : [],
    electorsEndBefore: times.electorsEndBefore * 1000,
    electorsStartBefore: times.electorsStartBefore * 1000,
    validatorsElectedFor: times.validatorsElectedFor * 1000,
    startWorkTime: set.timeSince * 1000,
    stakeHeldFor: times.stakeHeldFor,
    minStake,
    maxStake,
    bonuses: running?.bonuses ?? 0n,
    ...configParse16(params.get(16)),
    electionEntities: (open?.entities ?? []).map(({ pubkey, stake, address, adnl }) => ({
      key: toBase64(pubkey),
      amount: stake,
      address: address.toString(),
      adnl: toHex(adnl),
    })),
    complaints: [],
    electionsHistory: history.reverse(),
  };
}

/**
 * Joins two sources: the config knows a validator's weight, the elector its stake and the address
 * that sent it.
 */
const validatorsOf = ({ list }: ValidatorSet, { frozen }: PastElection): StakingStatus['validators'] =>
  Array.from(list, ([key, { publicKey, weight, adnlAddress }]) => {
    // The frozen stakes are keyed by the public key as a decimal number, so the bytes go through
    // hex to a bigint: a key ending in ff after zeros alone is looked up as "255".
    const record = frozen.get(BigInt(`0x${toHex(publicKey)}`).toString());
    // One gap fails the whole status, so that a list with a validator missing isn't shown as
    // complete.
    if (!record) throw new Error(`Validator ${key} has no frozen stake`);
    const adnl = adnlAddress && toHex(adnlAddress);
    return { key, weight: weight.toString(), adnl, stake: record.stake, address: record.address.toString() };
  });

/**
 * The key carries the network's name, which keeps the answers of testnet and mainnet apart in the
 * cache.
 */
export const stakingStatusQuery = (network: Network) =>
  queryOptions({
    queryKey: queries.stakingStatus(networkName(network)),
    queryFn: () => fetchStakingStatus(tonClient(network), network),
    ...halfHourly,
  });

/**
 * Undefined until a first answer is there, and also when both sources have failed without an
 * earlier one in the cache.
 */
export const useStakingStatus = (): StakingStatus | undefined => useQuery(stakingStatusQuery(useNetwork())).data;
