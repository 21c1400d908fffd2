/*
 * Runs the app's own queries, without a browser, against a local network that takes the place of
 * fetch. The tests share that network, one queryClient and the last known block, so data cached by
 * one test is still there for the next. Tests that need a new answer therefore set staleTime to 0,
 * and those that change the chain move the last block forward before reading the result. Restarts
 * are imitated by passing a snapshot of the cache through text into a new client.
 */
import { hydrate, QueryClient } from '@tanstack/react-query';
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { parseWithBigints, stringifyWithBigints } from '@/core/stores/json';
import { stakingStatusQuery } from '@/screens/staking/data/networkStatus';
import { nominatorInfoQuery } from '@/screens/staking/data/nominatorInfo';
import { stakingActiveQuery } from '@/screens/staking/data/positions';
import { setLastBlock } from '@/sync/blocks/lastBlock';
import { queries } from '@/sync/cache/queries';
import { fetchOnce, queryClient } from '@/sync/cache/queryClient';
import { takeSnapshot } from '@/sync/cache/snapshot';
import { accountLiteQuery, expectTransaction } from '@/sync/chain/accountLite';
import { chainConfigQuery, fetchConfigQueryFn } from '@/sync/chain/chainConfig';
import { clients } from '@/sync/chain/clients';
import { oldWalletsQuery } from '@/sync/chain/oldWallets';
import { contractMetadataQuery, fetchMetadata } from '@/sync/jettons/contractMetadata';
import { extraCurrencyHintsQuery, getJettonHint, hintsFullQuery } from '@/sync/jettons/hints';
import { jettonWalletQuery } from '@/sync/jettons/jettonWallet';
import { knownJettonsQuery } from '@/sync/jettons/known';
import { jettonMasterContentQuery } from '@/sync/jettons/masterContent';
import { jettonWalletAddressQuery } from '@/sync/jettons/walletAddress';
import { contractInfoQuery } from '@/sync/parties/contractInfo';
import { knownNominatorPools } from '@/sync/parties/knownPools';
import { serviceAddressQuery } from '@/sync/parties/serviceAddress';
import { priceQuery } from '@/sync/prices/PriceLoader';
import { ratesQuery } from '@/sync/prices/rates';
import { usdeApyQuery } from '@/sync/prices/usde';
import { liquidStakingMemberQuery, liquidStakingQuery } from '@/sync/staking/liquidPool';
import { stakingPoolMemberQuery, stakingPoolParamsQuery } from '@/sync/staking/nominatorPool';
import { gaslessConfigQuery } from '@/sync/transfers/gasless';
import { Address } from '@/ton/address';
import { beginCell } from '@/ton/cell/Builder';
import { Cell } from '@/ton/cell/Cell';
import { int, ref } from '@/ton/tlb/codecs';
import { Dictionary } from '@/ton/tlb/dictionary';
import { people, sampleWallets } from '../localnet/people';
import { poolAddress } from '../localnet/staking/books';
import { type Localnet, startLocalnet } from '../localnet/start';
import { dollarMaster } from '../localnet/ton/genesis';
import { walletOf } from '../localnet/ton/jettons';
import { fetchFrom } from '../src/testing/fetchFrom';

const mainnet = { isTestnet: false };
let localnet: Localnet;

beforeAll(async () => {
  localnet = await startLocalnet({ port: 0, pace: 0 });
  // Has to come after the start, since the stub forwards to the running network, and before the
  // first query.
  vi.stubGlobal('fetch', fetchFrom(localnet));
  // Account reads are tied to a block number, as the path used further down shows, so one has to
  // be set before any query runs.
  setLastBlock(mainnet, localnet.world.ton.mainnet.newest.seqno);
});
afterAll(async () => {
  queryClient.clear();
  await localnet.close();
});

/** As the next run of the app finds it. */
function restored(): QueryClient {
  const client = new QueryClient();
  // Going through text is the point: a value that the writer or the parser cannot carry comes back
  // different, which handing over the snapshot object would hide.
  const snapshot = parseWithBigints(stringifyWithBigints(takeSnapshot())) as ReturnType<typeof takeSnapshot>;
  hydrate(client, snapshot.clientState);
  return client;
}

test('every answer is the same after a restart', async () => {
  const { keys, wallet } = sampleWallets.v5R1;
  const address = wallet.address.toString();
  const dollars = walletOf(localnet.world.ton.mainnet, dollarMaster.mainnet, wallet.address)!;
  // The staker is the v4R2 wallet, not the v5R1 one that the other queries ask about.
  const [pool, staker] = [poolAddress('mainnet', 'nominators2'), sampleWallets.v4R2.wallet.address];
  const all = [
    accountLiteQuery(address, mainnet),
    oldWalletsQuery({ addressString: address, publicKey: keys.publicKey }),
    chainConfigQuery(mainnet),
    hintsFullQuery(address, mainnet),
    extraCurrencyHintsQuery(address, mainnet),
    knownJettonsQuery,
    jettonMasterContentQuery(dollarMaster.mainnet, mainnet),
    jettonWalletQuery(dollars, mainnet),
    jettonWalletAddressQuery(dollarMaster.mainnet, address, mainnet),
    contractMetadataQuery(dollars, mainnet),
    contractMetadataQuery(dollarMaster.mainnet, mainnet),
    priceQuery,
    ratesQuery(['ton'], ['usd'], mainnet),
    gaslessConfigQuery(mainnet),
    usdeApyQuery(mainnet),
    stakingPoolMemberQuery(pool, staker, mainnet),
    stakingPoolParamsQuery(pool, mainnet),
    stakingActiveQuery(staker, knownNominatorPools(false), mainnet),
    liquidStakingQuery(mainnet),
    liquidStakingMemberQuery(staker, mainnet),
    stakingStatusQuery(mainnet),
    nominatorInfoQuery(pool, staker, 'week', mainnet),
    contractInfoQuery(address, mainnet),
    serviceAddressQuery(people.changelly.wallet.address, mainnet),
  ];
  // The queries have unrelated result types, so no single type fits the list; the cast only quiets
  // the compiler.
  await Promise.all(all.map((query) => fetchOnce(query as never)));
  const client = restored();
  for (const { queryKey } of all) {
    const data = queryClient.getQueryData<unknown>(queryKey);
    // Two missing entries would equal each other, so each answer must first be shown to exist.
    expect(data).toBeTruthy();
    // The strict form also tells class instances from plain objects, and a property set to
    // undefined from one that is absent. Both differences can arise on the way through JSON.
    expect(client.getQueryData(queryKey)).toStrictEqual(data);
  }
  client.clear();
});

test('a server that still has an old state of an account takes nothing from its balance', async () => {
  const { address } = people.alice.wallet;
  // With staleTime 0 a cached answer counts as old at once, so each call asks the network again.
  const read = () => fetchOnce({ ...accountLiteQuery(address, mainnet), staleTime: 0 });
  const known = await read();
  const account = { state: { type: 'uninit' }, balance: { coins: '0', currencies: {} }, last: null, storageStat: null };
  // The path contains the block of the first read, so the lie is told only about that same block.
  // It describes an account that was never set up and holds nothing.
  const lie = { path: `/block/${known.block}/${address}/lite`, status: 200, body: { account } };
  await localnet.control.fault(lie);
  // One such answer is not enough: the read still ends with the state that was known.
  expect(await read()).toEqual(known);

  // What all servers go on saying is believed, and stays in doubt.
  await localnet.control.fault({ ...lie, times: 4 });
  // After four identical lies the empty state is accepted, but deniedLt records the last
  // transaction that this state leaves out. Once the lies are used up, the next read gives the
  // first result again, without that mark.
  expect(await read()).toMatchObject({ account, deniedLt: known.account.last!.lt });
  expect(await read()).toEqual(known);
});

test('an old answer after a payment is not believed for long', async () => {
  const { address } = people.boris.wallet;
  const { queryKey } = accountLiteQuery(address, mainnet);
  const read = () => fetchOnce({ ...accountLiteQuery(address, mainnet), staleTime: 0 });
  const history = queries.transactionsV2(`${address}`);
  // Gives the flags of the account first and of the history second; the expectations below rely on
  // that order.
  const isMarked = () => [queryKey, history].map((key) => queryClient.getQueryState(key)!.isInvalidated);
  const { account } = await read();
  queryClient.setQueryData(history, { pages: [], pageParams: [] });
  // This transaction is already part of the state just read, so expecting it must mark nothing as
  // outdated.
  expectTransaction(address, mainnet, BigInt(account.last!.lt));
  expect(isMarked()).toEqual([false, false]);

  await localnet.control.fund({ address: `${address}`, amount: '1' });
  await localnet.control.blocks();
  const { newest } = localnet.world.ton.mainnet;
  const { lt } = localnet.world.ton.mainnet.account(address).last!;
  // The payment's lt is newer than the cached one, so now both the account and its history are
  // marked.
  expectTransaction(address, mainnet, lt);
  expect(isMarked()).toEqual([true, true]);
  // The last block has not been moved yet, so the read still finds the state before the payment.
  // It is returned with the expected lt as deniedLt, not as a settled answer.
  expect(await read()).toMatchObject({ account, deniedLt: `${lt}` });
  // Writing data clears the invalidated flag. Without this the last expectation would see the mark
  // left by expectTransaction and prove nothing about the read.
  queryClient.setQueryData(history, { pages: [], pageParams: [] });
  // From here on reads go to a block that includes the payment; the read that finds it marks the
  // history again.
  setLastBlock(mainnet, newest.seqno);
  expect((await read()).account.last!.lt).toBe(`${lt}`);
  expect(isMarked()[1]).toBe(true);
});

test('tokens and personal data are not written; answers outlive a failed refetch', async () => {
  const { profile, otp, cards } = queries.nuvela('A');
  // One key for each kind of entry that must stay out of the snapshot. They all get the same plain
  // value, so only the key can decide.
  const secret = [profile, otp, queries.solanaTransactionFees('mainnet', ''), ['job', '1']];
  for (const key of secret) queryClient.setQueryData<unknown>(key, 'secret');
  queryClient.setQueryData<unknown>(cards('public'), 'cards');
  // The cached value was written a moment ago, so staleTime 0 is needed for the fetch to run at
  // all.
  const failing = { queryKey: cards('public'), queryFn: () => Promise.reject(new Error('offline')), staleTime: 0 };
  // fetchQuery rejects when the function fails, which is expected here. Without retries it does so
  // at the first failure.
  await queryClient.fetchQuery({ ...failing, retry: false }).catch(() => {});
  // The entry now has the status error but still holds its data. The library by default leaves
  // such queries out when it dehydrates, which is why the case is tested.
  expect(queryClient.getQueryState(cards('public'))?.status).toBe('error');

  const client = restored();
  for (const key of secret) expect(client.getQueryData(key)).toBeUndefined();
  // The old data returns as a success, yet marked invalidated, so it can be shown while a new
  // answer is still wanted.
  expect(client.getQueryState(cards('public'))).toMatchObject({
    data: 'cards',
    status: 'success',
    isInvalidated: true,
  });
  client.clear();
});

test('without a root of domain names in the configuration, the known one counts', async () => {
  // Stands in front of the real client and changes one thing in its answer: the cell with the
  // parameters, from which one entry is removed.
  const client: Parameters<typeof fetchConfigQueryFn>[0] = {
    async getConfig(...request) {
      const { config } = await clients.ton.mainnet.getConfig(...request);
      const params = new Dictionary(int(32), ref, Cell.fromBase64(config.cell));
      // delete tells whether the key was there. If it were not, the test would pass without having
      // removed anything.
      expect(params.delete(4)).toBe(true);
      return { config: { ...config, cell: params.toCell()!.toBase64() } };
    },
  };
  const { rootDnsAddress } = await fetchConfigQueryFn(client, false)();
  expect(rootDnsAddress).toBe('Ef_lZ1T4NCb2mwkme9h2rJfESCE0W34ma9lWp7-_uY3zXDvq');
});

test('a contract that poses as a wallet of a known jetton is none', async () => {
  const { wallet } = sampleWallets.v5R1;
  const chain = localnet.world.ton.mainnet;
  // An address made of 32 equal bytes, on which no wallet of this jetton lies.
  const poser = new Address(0, new Uint8Array(32).fill(7));
  const slice = (address: Address) => ({ type: 'slice', cell: beginCell().storeAddress(address).endCell() }) as const;
  const claim = [slice(wallet.address), slice(dollarMaster.mainnet), { type: 'cell', cell: Cell.EMPTY }] as const;
  // The script answers with a balance of 10^12, then a real owner, the real master and an empty
  // cell. All that sets it apart from a genuine wallet is its own address.
  chain.script(poser, { methods: { get_wallet_data: () => [{ type: 'int', value: 10n ** 12n }, ...claim] } });
  const onChain = (address: Address) =>
    fetchMetadata(clients.ton.mainnet, chain.newest.seqno, address, mainnet.isTestnet, true);

  expect(await onChain(poser)).toMatchObject({ jettonWallet: null, jettonMaster: null });
  // The counterpart: the wallet that the same master has for the same owner must be recognised, or
  // rejecting everything would pass too.
  const genuine = walletOf(chain, dollarMaster.mainnet, wallet.address)!;
  const { jettonWallet } = await onChain(genuine);
  expect(jettonWallet).toMatchObject({ balance: 1_250_000_000n, owner: wallet.address, master: dollarMaster.mainnet });
  expect((await onChain(dollarMaster.mainnet)).jettonMaster?.mintalbe).toBe(true);
});

test('what waits to be claimed counts as the balance of a mintless jetton', async () => {
  const { control, world } = localnet;
  const owner = sampleWallets.v5R1.wallet.address.toString();
  const { address: jetton } = await control.jetton({ name: 'Points', symbol: 'PTS' });
  await control.blocks();
  await control.fund({ address: owner, jetton, amount: '4200', unclaimed: true });
  // A further block is made after the funding, and its number becomes the last block, so that the
  // queries below read a state with the new jetton in it.
  setLastBlock(mainnet, (await control.blocks()).seqno);
  // The first test has already fetched the hints of this owner. They must be fetched anew, because
  // getJettonHint on the next line is not awaited and has only what is there.
  await fetchOnce({ ...hintsFullQuery(owner, mainnet), staleTime: 0 });
  const { walletAddress } = getJettonHint({ owner, master: jetton, ...mainnet })!;
  // The address given by the hint has to agree with the one the chain works out from master and
  // owner.
  expect(walletOf(world.ton.mainnet, Address.parse(jetton), Address.parse(owner))?.toString()).toBe(
    walletAddress.address,
  );
  // Nothing has been claimed, yet the balance is the full 4200 that was funded as unclaimed.
  expect(await fetchOnce(jettonWalletQuery(walletAddress.address, mainnet))).toEqual({
    balance: '4200',
    owner,
    master: jetton,
    address: walletAddress.address,
  });
});
