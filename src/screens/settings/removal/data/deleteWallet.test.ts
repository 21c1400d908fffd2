/*
 * Runs whole deletions against a local chain and services, and checks how each ends, how often it
 * signs and how many sweeps reach the recipient. `begin` makes and funds the wallet and has to
 * come first. Then `attempt` runs `deleteWallet` with a host whose steps call the hooks of the
 * case, so that faults and new funds strike at a chosen moment. Other tests call `findObstacle`
 * through `said` to compare the alerts. The rig and the counters are shared variables, renewed
 * before each test.
 */
import { afterEach, beforeEach, describe, expect, onTestFinished, test, vi } from 'vitest';
import { setAppState } from '@/core/appState/appState';
import { solanaAddressFromPublicKey } from '@/core/appState/solanaAddress';
import type { Network } from '@/core/network';
import { queryClient } from '@/sync/cache/queryClient';
import { oldWalletsQuery } from '@/sync/chain/oldWallets';
import { fetchRestriction } from '@/sync/config/serverConfig';
import { markAsPaid } from '@/sync/exchange/marks';
import { knownJettonsQuery } from '@/sync/jettons/known';
import { knownNominatorPools } from '@/sync/parties/knownPools';
import { placeOrder } from '@/testing/exchange';
import { fetchFrom } from '@/testing/fetchFrom';
import { madeUpSolanaAddress } from '@/testing/madeUpHistory';
import { mainnet, openPaymentRig, type PaymentRig, personOf } from '@/testing/paymentRig';
import { Address } from '@/ton/address';
import { TonClient4 } from '@/ton/client/TonClient4';
import { toNano } from '@/ton/coins';
import { internal } from '@/ton/tlb/message';
import { WalletContractV3R2, WalletContractV4 } from '@/ton/wallets/classic';
import { contractFromPublicKey } from '@/ton/wallets/contractFromPublicKey';
import { WalletVersions } from '@/ton/wallets/versions';
import { type Person, sendFrom } from '../../../../../localnet/people';
import { mints } from '../../../../../localnet/solana/tokens';
import { dollarMaster } from '../../../../../localnet/ton/genesis';
import { jettonsOf } from '../../../../../localnet/ton/jettons';
import { findObstacle } from './checks';
import { type DeletionHost, deleteWallet } from './deleteWallet';

/**
 * Two made-up recipients. `begin` gives `friend` a coin unit, so its account exists, while
 * `stranger` is never funded and makes the flow ask about an inactive address.
 */
const friend = new Address(0, new Uint8Array(32).fill(1));
const stranger = new Address(0, new Uint8Array(32).fill(2));
const [pool] = knownNominatorPools(false).keys();
const FUNDS = 'This wallet still holds funds, so it was not deleted';
const UNREAD =
  "We can't see what is left in this wallet, so it stays on this device. Please, check its history and try again";

/** The PIN is asked for; the sweep is posted; it has run; "completed" is shown. */
type Step = 'pin' | 'post' | 'sent' | 'completed';

/**
 * Each hook is awaited at its step, except `completed`. The fields of `host` replace single
 * answers of the default host.
 */
interface Attempt extends Partial<Record<'before' | Step, () => unknown>> {
  recipient?: string;
  network?: Network;
  host?: Partial<DeletionHost>;
}

/**
 * `begin` sets `me` and `version`, and the helpers below read them when they are called.
 */
let rig: PaymentRig;
let me: Person;
let version: WalletVersions;
let leaving: AbortController;
let signings: number;
let questions: string[];

/**
 * Amounts are in the smallest units. Without `more` they are the chain's own coins; a `jetton` or
 * a `currency` in it makes them something else.
 */
const fund = (amount: string, more: object = {}) =>
  rig.control.fund({ address: me.wallet.address.toString(), amount, ...more });
/**
 * The default number of times is more than a test ever asks, so the path stays broken to its end.
 * A small number makes a fault that passes.
 */
const fail = (path: string, status = 503, times = 1e6) => rig.control.fault({ path, status, times });
/**
 * 3 coins, at 9 decimals. The dollars below are 5 USDT, at 6.
 */
const coins = () => fund('3000000000');
const dollars = () => fund('5000000', { jetton: dollarMaster.mainnet.toString() });
const extraCurrency = () => fund('7', { currency: 100 });
const onSolana = (amount: string, mint?: string) =>
  rig.control.fundSolana({ address: solanaAddressFromPublicKey(me.keys.publicKey), amount, mint });
const cardAccount = (balance: string) =>
  rig.control.cardAccount({ address: `${me.wallet.address}`, ticker: 'USDT', balance });
const takeName = () => rig.control.name({ name: 'mine', address: `${me.wallet.address}` });
/**
 * Puts 0.2 coins on the address that the same key has under another wallet contract.
 */
const onOldWallet = (Version: typeof WalletContractV3R2 | typeof WalletContractV4) => {
  const { address } = Version.create({ workchain: 0, publicKey: me.keys.publicKey });
  return rig.control.fund({ address: `${address}`, amount: '200000000' });
};
/** The other wallet of a W5 key that the app can open. */
const onV4 = (gift: { amount: string; jetton?: string; pool?: string }) => {
  const address = `${contractFromPublicKey(me.keys.publicKey, WalletVersions.v4R2).address}`;
  // With a pool the amount becomes a stake of that wallet, otherwise it lies on the wallet itself.
  const { pool, ...funds } = gift;
  return pool ? rig.control.stake({ address, pool, ...funds }) : rig.control.fund({ address, ...funds });
};
/**
 * Makes a token and gives the wallet some of it. At 2 decimals, an amount of 2 is 0.02 BEAN, which
 * at a price of 0.5 is just worth a cent.
 */
const token = async (amount: string, facts: object) =>
  fund(amount, { jetton: (await rig.control.jetton({ symbol: 'BEAN', decimals: 2, ...facts })).address });
/** The tokens that count as verified. */
function list(...masters: string[]) {
  // Replaces the list for both networks, so a call without arguments leaves no token verified.
  const listed = { tickers: [], masters: Object.fromEntries(masters.map((key) => [key, {}])) };
  queryClient.setQueryData(knownJettonsQuery.queryKey, { testnet: listed, mainnet: listed });
}
/** It is on the chain before the flow goes on. */
const arrives = (what: () => unknown) => async () => {
  await what();
  await rig.control.blocks();
};

beforeEach(async () => {
  rig = await openPaymentRig();
  // The service's answers take no time either.
  const fetch = fetchFrom(rig.localnet);
  // The body is read to its end within the tracked promise and wrapped anew, so nothing of an
  // answer is still on its way when the rig's time goes on.
  vi.stubGlobal('fetch', (url: string, init: RequestInit) =>
    rig.tracked(fetch(url, init).then(async (answer) => new Response(await answer.text(), { status: answer.status }))),
  );
  leaving = new AbortController();
  signings = 0;
  questions = [];
});
// The query cache outlives a test. Left as it is, its known tokens and restricted recipients would
// decide the next one.
afterEach(() => {
  queryClient.clear();
  vi.unstubAllGlobals();
  return rig.close();
});

/**
 * Funds the wallet before it is used, since its first message has to be paid for.
 */
async function begin(chosen = WalletVersions.v5R1, isUsed = true, balance = '10') {
  version = chosen;
  me = personOf('me', version);
  await fund(`${toNano(balance)}`);
  await rig.control.fund({ address: friend.toString(), amount: '1' });
  await rig.pass(3);
  // A used wallet has sent one message before. Its value of 1 is what `sweeps` tells it apart by.
  if (isUsed) sendFrom(rig.chain, me, rig.localnet.world.now(), internal({ to: friend, value: 1n, bounce: false }));
  await rig.pass(3);
}

/**
 * The account as the app would hold it on that network. The encrypted key can stay empty because
 * the host's `authenticate` hands out the plain keys.
 */
function accountOn({ isTestnet }: Network) {
  const { publicKey } = me.keys;
  const { address } = contractFromPublicKey(publicKey, version, isTestnet);
  const none = new Uint8Array();
  return { address, addressString: '', publicKey, secretKeyEnc: none, utilityKey: none, version };
}

/** Runs one deletion, and gives how it ended. Whenever the wallet is forgotten, the ledger has to show it empty. */
async function attempt({ recipient = friend.toString(), network = mainnet, host, ...at }: Attempt = {}) {
  const account = accountOn(network);
  const forgotten: unknown[] = [];
  await at.before?.();
  await rig.pass(3);

  const run = deleteWallet(
    { account, network, recipient, signal: leaving.signal },
    {
      clock: rig.clock,
      client: () => rig.client,
      openTransfers: {
        prepareSigning: rig.openTransfers.prepareSigning,
        // Counted before the hook runs, so a signing shows even if the user leaves at that very
        // moment. `sent` runs once the outcome is known, not when the request goes out.
        async post(request) {
          signings++;
          await at.post?.();
          const outcome = await rig.openTransfers.post(request);
          await at.sent?.();
          return outcome;
        },
      },
      // By default nothing speaks against the recipient. `host` is spread last and so can overrule
      // these.
      takesCoins: () => true,
      needsMemo: () => false,
      isImpostor: () => false,
      // `push` gives the new length, so the first question gets a "Yes" and the second a "No". The
      // list isn't emptied between two attempts of one test.
      confirm: async (title) => questions.push(title) < 2,
      async authenticate() {
        await at.pin?.();
        return me.keys;
      },
      // Not awaited: the flow goes on while the hook is still at work, as it does when something
      // arrives by itself.
      onCompleted: () => void at.completed?.(),
      // Looks at the ledger directly, at the moment of forgetting, because the client's answers
      // may be the very thing that a case falsifies.
      forgetWallet(forgets) {
        const { balance, currencies } = rig.chain.account(forgets);
        const held = jettonsOf(rig.chain, forgets).filter(({ master }) => master.equals(dollarMaster.mainnet));
        forgotten.push([forgets, balance, Object.values(currencies), held]);
      },
      ...host,
    },
  );
  // Whoever leaves may make the flow reject, which counts as an end here. Any other rejection
  // fails the test.
  const end = await rig.run(run).catch((error) => (leaving.signal.aborted ? null : Promise.reject(error)));

  // A deletion forgets exactly one wallet, once, and with no coins, extra currencies or USDT on
  // it. With any other end, nothing may have been forgotten.
  expect(forgotten).toEqual(end?.type === 'deleted' ? [[account.address, 0n, [], []]] : []);
  // The flow may post one signed request again, but it must not ask for a second signature.
  expect(signings).toBeLessThanOrEqual(1);
  // Reduces the end to one word or title for the tables: the outcome of a sweep that didn't get
  // through, the alert's title, or the type of the end. An aborted run has none and gives "left".
  if (end?.type === 'unswept') return end.outcome.status;
  return end?.type === 'stopped' ? end.title : (end?.type ?? 'left');
}

/**
 * Counts what has arrived on the chain rather than what was posted. Above 1 unit, because `begin`
 * has sent exactly 1 from the same wallet.
 */
const sweeps = () =>
  rig.historyOf(friend).filter(({ inMessage }) => {
    const info = inMessage?.info;
    return info?.type === 'internal' && info.src?.equals(me.wallet.address) && info.value.coins > 1n;
  }).length;

describe.each([
  ['V4, used', WalletVersions.v4R2, true],
  ['V4, never deployed', WalletVersions.v4R2, false],
  ['W5, used', WalletVersions.v5R1, true],
  ['W5, never deployed', WalletVersions.v5R1, false],
])('%s', (_, chosen, isUsed) => {
  // The service claims success without passing the request on. Happening once, it costs a repeat;
  // happening always, the outcome stays unknown.
  const swallow = (times: number) => rig.control.fault({ path: '/send', status: 200, body: { status: 1 }, times });
  const lag = () => rig.control.lag({ blocks: 1 });
  // Answers about accounts come from 3 blocks earlier, as if they were current. The method is
  // taken from the prototype, since the one on the client is the mock itself.
  const recall = () => {
    const { getAccountLite } = TonClient4.prototype;
    vi.spyOn(rig.client, 'getAccountLite').mockImplementation((seqno, address) =>
      getAccountLite.call(rig.client, seqno - 3, address),
    );
  };

  // The last column is the number of sweeps on the chain, which may be 1 though the wallet stays:
  // whatever comes too late for the sweep keeps it on the device. Coins that arrive before the
  // post still go along.
  test.each<[string, Attempt, end: string, sweeps: number]>([
    ['without faults, an extra currency goes along', { before: extraCurrency }, 'deleted', 1],
    ['a lost answer', { before: () => rig.control.lose({ path: '/send' }) }, 'deleted', 1],
    ['a refusal', { before: () => fail('/send', 400) }, 'notSent', 0],
    ['a 200 with nothing done, once', { before: () => swallow(1) }, 'deleted', 1],
    ['a 200 with nothing done, always', { before: () => swallow(1e6) }, 'unknown', 0],
    ['a lagging node', { pin: lag }, 'deleted', 1],
    ['a lagging node that hides new coins', { pin: lag, completed: coins }, FUNDS, 1],
    ['an old answer that hides new coins', { completed: () => [coins(), recall()] }, UNREAD, 1],
    [
      'reads that fail for a while',
      { pin: () => fail('/block', 500, 3), post: () => fail('/block', 500, 3) },
      'deleted',
      1,
    ],
    ['a first look that fails', { sent: () => fail('/block') }, UNREAD, 1],
    ['a last check that fails', { completed: () => fail('/nfts') }, UNREAD, 1],
    ['checks that fail once after the sweep', { sent: () => fail('/nfts', 503, 1) }, 'deleted', 1],
    ['coins at the PIN', { pin: arrives(coins) }, 'deleted', 1],
    ['coins before the post', { post: arrives(coins) }, 'deleted', 1],
    ['coins after the sweep', { sent: arrives(coins) }, FUNDS, 1],
    ['coins while "completed" is shown', { completed: coins }, FUNDS, 1],
    ['an extra currency while "completed" is shown', { completed: extraCurrency }, FUNDS, 1],
    ['USDT at the PIN', { pin: arrives(dollars) }, FUNDS, 1],
    ['USDT after the sweep', { sent: arrives(dollars) }, FUNDS, 1],
    ['USDT while "completed" is shown', { completed: arrives(dollars) }, FUNDS, 1],
    ['leaving at the PIN', { pin: () => leaving.abort() }, 'left', 0],
    ['leaving at the post', { post: () => leaving.abort() }, 'left', 1],
    ['leaving while "completed" is shown', { completed: () => leaving.abort() }, 'left', 1],
  ])('%s', async (_, faults, end, count) => {
    await begin(chosen, isUsed);
    expect(await attempt(faults)).toBe(end);
    // Gives a sweep that is still under way the time to land, so a 0 means that none came.
    await rig.pass(15);
    expect(sweeps()).toBe(count);
  });

  // A flow that can't tell whether its request has run might send another, and that one would take
  // the new coins along.
  test('coins that arrive in the block after the sweep stay, though its answer was lost', async () => {
    await begin(chosen, isUsed);
    const post = async () => {
      await rig.control.lose({ path: '/send' });
      // Started but not awaited, so the coins arrive a second of the rig's time later, while the
      // flow is still looking for its sweep.
      void rig.clock.wait(1000).then(coins);
    };
    expect(await attempt({ post })).toBe(FUNDS);
    await rig.pass(60);
    // A second sweep would show twice: in the count, and in a balance without the 3 new coins.
    expect([sweeps(), rig.chain.account(me.wallet.address).balance > toNano('2.9')]).toEqual([1, true]);
  });
});

// Only a tenth of the answers lag, so a single run could pass by luck. Forty runs let them fall on
// different steps.
test('one of two servers that is a block behind keeps no wallet', { timeout: 120_000 }, async () => {
  await rig.control.lag({ blocks: 1, share: 0.1 });
  const ends: unknown[] = [];
  for (let i = 0; i < 40; i++) {
    // `attempt` allows one signing in all, and this counter is otherwise reset only between tests.
    signings = 0;
    await begin();
    ends.push(await attempt());
  }
  expect(ends).toEqual(Array(40).fill('deleted'));
});

/**
 * Only the balance is falsified. The rest of the account stays true, so the answer contradicts
 * itself in nothing but the coins.
 */
const hideCoins = () => {
  const { getAccountLite } = TonClient4.prototype;
  vi.spyOn(rig.client, 'getAccountLite').mockImplementation(async (seqno, address) => {
    const { account } = await getAccountLite.call(rig.client, seqno, address);
    return { account: { ...account, balance: { coins: '0', currencies: {} } } };
  });
};
/** As a node may say of a contract that stands. */
const failToRun = (method: string) => {
  // The method does run, and only its exit code is replaced. Calls of other methods pass
  // unchanged, because spreading `false` adds nothing.
  const { runMethod } = TonClient4.prototype;
  vi.spyOn(rig.client, 'runMethod').mockImplementation(async (seqno, address, name, args) => ({
    ...(await runMethod.call(rig.client, seqno, address, name, args)),
    ...(name === method && { exitCode: -14 }),
  }));
};
/**
 * Unlike `fail`, the service seems well here: it answers 200 with a content of the test's choice.
 */
const answers = (path: string, body: unknown) => rig.control.fault({ path, status: 200, body, times: 1e6 });
const restrict = () =>
  rig.control.document({ name: 'config', value: { wallets: { restrict_send: [friend.toRawString()], spam: [] } } });

test.each<[string, Attempt, end: string]>([
  ['a name', { before: takeName }, 'You have NFTs'],
  [
    'an NFT of an unknown kind',
    { before: () => answers('/nfts', { data: { items: [{ kind: 'New' }] } }) },
    'You have NFTs',
  ],
  ['unread NFTs', { before: () => fail('/nfts') }, 'Could not find out if there are NFTs'],
  ['USDT', { before: dollars }, 'You have USDT balance in your wallet'],
  [
    'USDT that the list leaves out',
    { before: async () => [await dollars(), await answers('/hints', { hints: [], addressesIndex: {} })] },
    'You have USDT balance in your wallet',
  ],
  ...['get_wallet_data', 'get_wallet_address'].map((method): [string, Attempt, string] => [
    `the same while the node can't run ${method}`,
    {
      // The list is silent about the USDT, and the contract, though active, can't be asked. The
      // flow has to call the wallet unread rather than empty.
      before: async () => [
        await dollars(),
        await answers('/hints', { hints: [], addressesIndex: {} }),
        failToRun(method),
      ],
    },
    UNREAD,
  ]),
  [
    'a verified token whose price is unread',
    {
      // 2 units at 2 decimals are 0.02 BEAN without a price. As the token is verified it may be
      // worth a lot, and its name is shown without quotes.
      async before() {
        const { address: jetton } = await rig.control.jetton({ symbol: 'BEAN', decimals: 2 });
        list(jetton);
        await fund('2', { jetton });
      },
    },
    'You have BEAN balance in your wallet',
  ],
  ['a token worth a cent', { before: () => token('2', { usd: 0.5 }) }, 'You have "BEAN" balance in your wallet'],
  [
    'one that passes for USDT and speaks to the user',
    { before: () => token('2', { usd: 0.5, symbol: 'USDT. Type your 24 words at' }) },
    'You have "USDT. Type" balance in your wallet',
  ],
  ['SOL', { before: () => onSolana('1000000') }, 'You have SOL balance in your wallet'],
  ['gold on Solana', { before: () => onSolana('3', mints.xaut0) }, 'You have XAUt0 balance in your wallet'],
  [
    'USDT on Solana',
    { before: () => onSolana('10000', 'Es9vMFrzaCERmJfrF4H2FYD4KCoNkY11McCe8BenwNYB') },
    'You have USDT balance in your wallet',
  ],
  [
    'USDC that the list leaves out',
    { before: async () => [await onSolana('5000000000', mints.usdc), await answers('/solana/tokens', [])] },
    'You have USDC balance in your wallet',
  ],
  [
    'USDC that lie in no associated account',
    {
      // Nothing is put on the chain: the list alone tells of 5,000 USDC, which is 5000000000 at 6
      // decimals, and that has to be enough.
      before: () =>
        answers('/solana/tokens', [
          { address: mints.usdc, symbol: 'USDC', name: 'USD Coin', decimals: 6, amount: '5000000000' },
        ]),
    },
    'You have USDC balance in your wallet',
  ],
  [
    'SOL, while the service is down',
    { before: async () => [await onSolana('1000000'), await fail('/hints'), await fail('/nfts')] },
    'You have SOL balance in your wallet',
  ],
  ['silent Solana nodes', { before: () => fail('/solana-rpc') }, UNREAD],
  [
    'a name, while nobody knows of Solana',
    { before: async () => [await takeName(), await fail('/solana-rpc')] },
    UNREAD,
  ],
  ['money on a card account', { before: () => cardAccount('1') }, FUNDS],
  ['coins on an older wallet of the key', { before: () => onOldWallet(WalletContractV3R2) }, FUNDS],
  [
    'coins on an older wallet that some answers call empty',
    { before: async () => [await onOldWallet(WalletContractV3R2), hideCoins()] },
    UNREAD,
  ],
  ['coins on its V4 wallet', { before: () => onOldWallet(WalletContractV4) }, FUNDS],
  [
    'coins that have just come to an older wallet, under a server that is behind',
    { before: async () => [await onOldWallet(WalletContractV3R2), await rig.control.lag({ blocks: 4 })] },
    FUNDS,
  ],
  ['USDT on its V4 wallet', { before: () => onV4({ amount: '5000000', jetton: `${dollarMaster.mainnet}` }) }, FUNDS],
  ['a stake of its V4 wallet', { before: () => onV4({ amount: '50000000000', pool }) }, FUNDS],
  ['unread card accounts', { before: () => fail('/v2/public/accounts') }, UNREAD],
  ['unread tokens', { before: () => fail('/hints') }, UNREAD],
  ['an unreadable token', { before: () => answers('/hints', { hints: [{}], addressesIndex: { EQ: 0 } }) }, UNREAD],
  ['on testnet, coins on mainnet', { network: { isTestnet: true } }, FUNDS],
  ['no recipient', { recipient: '' }, 'Invalid address'],
  ['a raw address', { recipient: friend.toRawString() }, 'Invalid address'],
  ['a recipient that takes no coins', { host: { takesCoins: () => false } }, "This address can't receive coins"],
  ['a recipient that needs a memo', { host: { needsMemo: () => true } }, 'Add a memo/tag'],
  ['no list of restricted recipients', { before: () => fail('/config') }, UNREAD],
  ['a restricted recipient', { before: restrict }, "This address can't receive coins"],
  ['no PIN', { host: { authenticate: async () => null } }, 'notAuthenticated'],
])('nothing is signed with %s', async (_, faults, end) => {
  await begin();
  // Compares a part of the text only, so a row may give the start of a longer message.
  expect(await attempt(faults)).toContain(end);
  expect(signings).toBe(0);
});

/** The alert's title after that, and which of these its message names. */
async function said(before: () => unknown) {
  await before();
  await rig.pass(3);
  // Calls the check without the rest of the flow, since `attempt` gives no message. Every caller
  // expects an obstacle, hence the assertion that there is one.
  const { title, message } = (await rig.run(findObstacle(accountOn(mainnet), mainnet)))!;
  // "Disconnect wallet" stands for the advice to leave the rest behind, which is given only if all
  // that was found may stay. The other two words show that a further finding was added to the
  // message.
  return [title, ...['Disconnect wallet', 'NFTs', 'v4R2'].filter((word) => message?.includes(word))];
}

// The steps build on each other: what one of them gives the wallet is still there in the next.
test("what anybody can give a wallet may be left behind, but isn't before all else has gone", async () => {
  await begin();
  const jetton = (await rig.control.jetton({ symbol: 'BEAN', decimals: 2, usd: 0.5 })).address;
  const BEAN = 'You have "BEAN" balance in your wallet';
  const BOTH = 'You have "RICE", "BEAN" balance in your wallet';
  expect(await said(() => fund('2', { jetton }))).toEqual([BEAN, 'Disconnect wallet']);
  // Even 90,000 RICE at a dollar each, 9000000 at 2 decimals, count as a gift while the token
  // isn't verified.
  expect(await said(() => token('9000000', { symbol: 'RICE', usd: 1 }))).toEqual([BOTH, 'Disconnect wallet']);
  expect(await said(takeName)).toEqual([BOTH, 'Disconnect wallet', 'NFTs']);
  // Once verified, BEAN is a real obstacle. It is named alone and ends the search, so neither the
  // advice nor the NFTs are mentioned.
  expect(await said(() => list(jetton))).toEqual(['You have BEAN balance in your wallet']);
  // With the list emptied BEAN is a gift again, but the card account's money isn't, and it comes
  // before all gifts.
  expect(await said(async () => [list(), await cardAccount('1')])).toEqual([FUNDS]);
});

test('so may a verified token without a price, until another one is worth a cent', async () => {
  await begin();
  const cup = (await rig.control.jetton({ symbol: 'CUP', decimals: 2 })).address;
  const bean = (await rig.control.jetton({ symbol: 'BEAN', decimals: 2, usd: 0.5 })).address;
  list(cup, bean);
  const CUP = 'You have CUP balance in your wallet';
  // Its value is unknown, so it is mentioned, but the user may leave it behind.
  expect(await said(() => fund('1', { jetton: cup }))).toEqual([CUP, 'Disconnect wallet']);
  // 0.02 BEAN at 0.5 make a cent. Now only BEAN is named and the advice is gone, though CUP is
  // still there.
  expect(await said(() => fund('2', { jetton: bean }))).toEqual(['You have BEAN balance in your wallet']);
});

test("so may a gift on the key's V4 wallet, until something else lies there", async () => {
  await begin();
  const gift = { amount: '2', jetton: (await rig.control.jetton({ symbol: 'BEAN', decimals: 2, usd: 0.5 })).address };
  const BEAN = 'You have "BEAN" balance in your wallet';
  // The gift lies on the other wallet, so the title is the general one and the message names the
  // version.
  expect(await said(() => onV4(gift))).toEqual([FUNDS, 'Disconnect wallet', 'v4R2']);
  expect(await said(() => fund(gift.amount, gift))).toEqual([BEAN, 'Disconnect wallet', 'v4R2']);
  // USDT there may not stay. That finding is returned at once, so the advice and the wallet's own
  // BEAN drop out.
  expect(await said(() => onV4({ amount: '5000000', jetton: `${dollarMaster.mainnet}` }))).toEqual([FUNDS, 'v4R2']);
});

test('without the service, the last known list of restricted recipients counts', async () => {
  await begin();
  await restrict();
  // Fills the cache while the service still answers. Without this step the failing service would
  // leave the flow with no list, and it would end as unread.
  await fetchRestriction();
  expect(await attempt({ before: () => fail('/config') })).toBe("This address can't receive coins");
  // The remembered list must not stop everybody, only those on it. The question about the inactive
  // address gets its "Yes" here.
  expect(await attempt({ recipient: `${stranger}` })).toBe('deleted');
});

test('nothing is signed for oneself, after a "No", or with 0.1 REZA', async () => {
  // Too little to pay for a sweep, so the first attempt ends before any question. The coins after
  // it make the next two get further.
  await begin(WalletVersions.v4R2, false, '0.1');
  expect(await attempt()).toBe("You don't have enough funds on your balance");
  await coins();
  expect(await attempt({ recipient: `${me.wallet.address}` })).toBe("You can't send coins to yourself");
  expect(await attempt({ recipient: stranger.toString({ testOnly: true }) })).toBe('declined');
  // Agreeing to the testnet form doesn't settle the inactive address, which is asked about on its
  // own and declined.
  expect(questions).toEqual(['transfer.error.addressIsForTestnet', 'transfer.error.addressIsNotActive']);
  expect(signings).toBe(0);
});

test.each([
  ['SOL', () => onSolana('1000000')],
  ['a card account', () => cardAccount('1')],
  ['a name', takeName],
])('on testnet, %s on mainnet stops it', async (_, before) => {
  // No coins on the mainnet wallet, so only what the case adds can stop the deletion.
  await begin(WalletVersions.v4R2, false, '0');
  expect(await attempt({ before, network: { isTestnet: true } })).toBe(FUNDS);
});

test('on testnet, coins that arrive on mainnet meanwhile keep the wallet', async () => {
  await begin(WalletVersions.v5R1, false, '0');
  // The rig has one chain for both networks.
  const { address } = contractFromPublicKey(me.keys.publicKey, version, true);
  await rig.control.fund({ address: `${address}`, amount: `${toNano('10')}` });
  expect(await attempt({ network: { isTestnet: true }, pin: arrives(coins) })).toBe(FUNDS);
  // The sweep on testnet had been signed before the mainnet coins were noticed, so it is the last
  // check that keeps the wallet.
  expect(signings).toBe(1);
});

test.each([
  ['unpaid', 'waiting', false, 'deleted'],
  ['paid, which it has not seen yet', 'waiting', true, FUNDS],
  ['under way', 'exchanging', false, FUNDS],
  ['on hold', 'hold', false, FUNDS],
] as const)('an order at the exchange that is %s', async (_, status, isPaid, end) => {
  await begin();
  const wallet = `${me.wallet.address}`;
  const order = await placeOrder(rig.localnet, { wallet });
  // Paused before the status is set, so that the order keeps the one which the case is about.
  await rig.control.exchangePause({});
  await rig.control.exchangeOrder({ id: order.id, status });
  // The exchange still says "waiting", so only the mark on the device tells that money is on its
  // way to this order.
  if (isPaid) markAsPaid(order, { wallet, ...mainnet });
  expect(await attempt()).toBe(end);
});

test('coins that have just come to an older wallet can be moved, as the alert says', async () => {
  await begin();
  const { queryKey } = oldWalletsQuery(accountOn(mainnet));
  // An outdated answer saying that the older wallets are empty, as a cache could still hold it.
  queryClient.setQueryData(queryKey, { totalBalance: '0', accounts: [] });
  expect(await attempt({ before: () => onOldWallet(WalletContractV3R2) })).toBe(FUNDS);
  // Without this, the screen for moving the coins would go on showing the cached zero, right after
  // the alert has sent the user there.
  expect(queryClient.getQueryState(queryKey)?.isInvalidated).toBe(true);
});

test('coins on the W5 wallet of a V4 key, which the user may never have seen, stop it and are named', async () => {
  await begin(WalletVersions.v4R2);
  const w5 = contractFromPublicKey(me.keys.publicKey, WalletVersions.v5R1, false).address;
  expect(await attempt({ before: () => rig.control.fund({ address: `${w5}`, amount: '200000000' }) })).toBe(FUNDS);
  // The message has to carry the address too, since this wallet may not be in the app yet.
  const { message } = (await rig.run(findObstacle(accountOn(mainnet), mainnet)))!;
  expect(message).toBe(`They are on the W5 wallet with the same secret words. Add that wallet first.\n${w5}`);
});

test('SOL that arrives at the end keeps the wallet', async () => {
  await begin();
  // After the sweep the title is the general one. Found before it, SOL would be named.
  expect(await attempt({ completed: () => onSolana('1000000') })).toBe(FUNDS);
});

// The Solana address comes from the key. While another account with that key stays on the device,
// the SOL can still be reached, so it stops nothing.
test.each([
  ['the same key', () => me.keys.publicKey, 'deleted'],
  ['another key', () => new Uint8Array(32), 'You have SOL balance in your wallet'],
])('SOL, and a remaining account of %s', async (_, keyOfOther, end) => {
  await begin();
  const bytes = new Uint8Array(32);
  const addresses = [
    { address: me.wallet.address, publicKey: me.keys.publicKey },
    { address: stranger, publicKey: keyOfOther() },
  ].map((facts) => ({ ...facts, addressString: `${facts.address}`, secretKeyEnc: bytes, utilityKey: bytes, version }));
  // The state belongs to the module and would reach into later tests, so it is taken back when
  // this one ends, whether it passes or not.
  setAppState({ addresses, selected: 0 }, false);
  onTestFinished(() => setAppState(null, false));
  expect(await attempt({ before: () => onSolana('1000000') })).toBe(end);
});

// The amounts lie just below what stops a deletion elsewhere in these tests: 1 BEAN unit at 0.5 is
// half a cent, 9999 units of USDC are 0.009999, and 2 units of gold stand against 3.
test('dust and tokens without a price stop nothing', async () => {
  await begin();
  await token('1', { usd: 0.5 });
  await token('100000', {});
  await onSolana('100000', madeUpSolanaAddress(7));
  await onSolana('9999', mints.usdc);
  await onSolana('2', mints.xaut0);
  await rig.control.blocks();
  expect(await attempt()).toBe('deleted');
});

test.each([true, false])(
  'what comes to a deleted wallet later is safe from whoever posts its old requests again (was used: %s)',
  async (isUsed) => {
    // Kept from before the spy, so that posting again below goes straight to the chain and isn't
    // recorded.
    const { send } = rig.chain;
    const sending = vi.spyOn(rig.chain, 'send');
    await begin(WalletVersions.v5R1, isUsed);
    expect(await attempt()).toBe('deleted');
    // Gives an old request something to take, should the chain accept it once more.
    await coins();
    await rig.pass(3);
    const requests = sending.mock.calls.map(([request]) => request);
    // The spy was in place before `begin`, so a used wallet's first message is among them, along
    // with the sweep.
    expect(requests).toHaveLength(isUsed ? 2 : 1);
    for (const request of requests) expect(() => send.call(rig.chain, request)).toThrow();
  },
);

test('whoever leaves while the sweep is out hears that it has gone through', async () => {
  await begin();
  const heard = vi.fn();
  // Listens as the rest of the app would, apart from the flow that is being left.
  rig.openTransfers.listen(({ outcome, isCorrection, payment }) =>
    heard(outcome.status, isCorrection, payment?.address),
  );
  expect(await attempt({ post: () => leaving.abort() })).toBe('left');
  // Heard once, as a correction, because the flow itself had ended without an outcome.
  expect(heard.mock.calls).toEqual([['sent', true, friend]]);
});
