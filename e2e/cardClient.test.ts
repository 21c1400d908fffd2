/*
 * Tests the app's card queries and enrolment functions directly, without screens, against a local
 * service. A stub of fetch sits between the two: it notes JSON bodies in sent, can hold back one
 * call, and passes calls on to the localnet. The tests share one localnet, one storage and one
 * query cache, so each starts by resetting the service, emptying the device and selecting the
 * sample wallet. Results are either read past the cache, or looked up in it when the point is what
 * an enrolment or a refusal left there.
 */
import { InfiniteQueryObserver } from '@tanstack/react-query';
import { afterAll, beforeAll, beforeEach, describe, expect, test, vi } from 'vitest';
import { setAppState, type WalletAccount } from '@/core/appState/appState';
import { clearAllErrorLogs, getErrorLogs } from '@/core/log';
import { settings } from '@/core/settings';
import { renewRootStore } from '@/core/stores/rootStore';
import { sharedStoragePersistence, storage, storagePersistence } from '@/core/stores/storage';
import { createLedgerClient } from '@/ledger/createLedgerClient';
import { loadDeviceKey } from '@/platform/deviceKey';
import { findCardFunds } from '@/screens/card/data/findCardFunds';
import { cardEventsQuery } from '@/screens/card/data/useCardTransactions';
import { getIsConnectAppReady } from '@/screens/card/data/useIsConnectAppReady';
import { nuvelaIbanQuery } from '@/screens/card/data/useNuvelaIban';
import { enrollLedger } from '@/screens/card/enrolment/data/enrollLedger';
import { enrollWallet, type WalletEnrolment } from '@/screens/card/enrolment/data/enrollWallet';
import { fetchOtpAnswer } from '@/screens/card/payments/data/onOtpAnswer';
import { fetchPaymentOtp } from '@/screens/card/payments/data/useNuvelaOtp';
import { entriesOf } from '@/sync/cache/pagedQuery';
import { fetchOnce, queryClient } from '@/sync/cache/queryClient';
import { storeInvitationId, storeInviteId } from '@/sync/card/invitations';
import { forgetNuvelaTokens, getNuvelaToken } from '@/sync/card/nuvelaToken';
import { nuvelaUrl } from '@/sync/card/nuvelaUrl';
import { nuvelaStatusQuery } from '@/sync/card/useNuvelaAccountStatus';
import { nuvelaAccountsQuery } from '@/sync/card/useNuvelaAccounts';
import { nuvelaProfileQuery } from '@/sync/card/useNuvelaProfile';
import { forgetConnectedApps } from '@/sync/tonconnect/stores';
import { WalletVersions } from '@/ton/wallets/versions';
import { TestDevice } from '../localnet/hardware/device';
import { numberedAccount } from '../localnet/hardware/keys';
import { models } from '../localnet/hardware/models';
import { type Person, sampleWallets } from '../localnet/people';
import { type Localnet, startLocalnet } from '../localnet/start';
import { fetchFrom } from '../src/testing/fetchFrom';

// The app's side of the card service, against the local one, which verifies each proof.

const mainnet = { isTestnet: false };
/**
 * Fills fields that the type demands; signing uses the pair from openKeys instead.
 */
const none = new Uint8Array(1);

const accountOf = ({ wallet, keys }: Person, version: WalletVersions): WalletAccount => ({
  address: wallet.address,
  addressString: `${wallet.address}`,
  publicKey: keys.publicKey,
  version,
  secretKeyEnc: none,
  utilityKey: none,
});
const account = accountOf(sampleWallets.v5R1, WalletVersions.v5R1);
const address = account.addressString;
/**
 * Building a query sends nothing, so these can stand here before the localnet starts. They serve
 * both for reading and, by their queryKey, for looking into the cache.
 */
const status = nuvelaStatusQuery(address, mainnet);
const privateList = nuvelaAccountsQuery(address, 'private', mainnet);

let localnet: Localnet;
let control: Localnet['control'];
const sent: { path: string; body: unknown }[] = [];
/**
 * Room for a single held call; a second hold before the first is reached would replace it.
 */
let held: { path: string; reach(): void; end: Promise<void> } | undefined;
/**
 * A mock, so that tests can count how often keys are asked for or make one request fail. The v4R2
 * and testnet cases sign with this pair too, which works because the sample wallets share a key.
 */
const openKeys = vi.fn(async () => ({ keyPair: sampleWallets.v5R1.keys }));

/**
 * Spread last, so a test can replace the account, the network or any other default.
 */
const enrol = (more?: Partial<WalletEnrolment>) => enrollWallet({ account, isTestnet: false, openKeys, ...more });
const signIns = async () => (await control.cardLog()).signIns;
/**
 * A staleTime of 0 makes the query go to the service even when the cache has a fresh answer.
 */
const read: typeof fetchOnce = (query) => fetchOnce({ ...query, staleTime: 0 });
/**
 * Replies with status 200 and a chosen body, for answers that arrive well but say something
 * unexpected.
 */
const answers = (path: string, body: unknown) => control.fault({ path, status: 200, body });
const MANIFEST = '/jsons/tonconnect-manifest.json';
const manifest = { url: 'https://exchange.test', name: 'Nuvela', iconUrl: '' };
const success = { type: 'success' };
const failure = (error: string) => ({ type: 'error', error });

/** The next call of a path waits, until it is let through or fails. */
function hold(path: string) {
  // Two promises face opposite ways: the stub resolves reached when the call arrives, then waits
  // for end, which the test settles. A test therefore takes the hold first, starts the work,
  // awaits reached, makes its change, and calls pass or fail.
  const [reached, end] = [Promise.withResolvers<void>(), Promise.withResolvers<void>()];
  held = { path, reach: reached.resolve, end: end.promise };
  return { reached: reached.promise, pass: end.resolve, fail: end.reject };
}

/**
 * The root store is renewed last, after the storages are cleared, so that it can't pick up state
 * of the test before.
 */
function emptyDevice() {
  for (const store of [storage, storagePersistence, sharedStoragePersistence]) store.clearAll();
  clearAllErrorLogs();
  queryClient.clear();
  renewRootStore();
}

beforeAll(async () => {
  await loadDeviceKey();
  // Port 0 lets the system choose a free port, so parallel runs don't collide.
  localnet = await startLocalnet({ port: 0, pace: 0 });
  control = localnet.control;
  const fetch = fetchFrom(localnet);
  vi.stubGlobal('fetch', async (url: string, init: RequestInit) => {
    const path = new URL(url).pathname;
    // Noted before the call goes out, so a body counts as sent even if its call is held or fails.
    if (init?.body) sent.push({ path, body: JSON.parse(init.body as string) });
    if (held?.path === path) {
      const { reach, end } = held;
      // Emptied before the wait, so a second call to the same path goes straight through while the
      // first is still held.
      held = undefined;
      reach();
      // If the test calls fail, this throws, and the app sees a rejected fetch that never reached
      // the service.
      await end;
    }
    return fetch(url, init);
  });
});
beforeEach(async () => {
  await control.reset();
  emptyDevice();
  // Has to follow emptyDevice, which would wipe the selected wallet again.
  setAppState({ addresses: [account], selected: 0 }, false);
  // Drops the counted calls but keeps the function that returns the keys.
  openKeys.mockClear();
  // Cut to zero rather than replaced, because the stub keeps pushing into this same array.
  sent.length = 0;
});
afterAll(() => {
  emptyDevice();
  // Returning the promise makes Vitest wait until the servers are closed.
  return localnet.close();
});

describe('a software wallet', () => {
  // A software wallet gives two proofs, one for TON and one for Solana. A given payload goes into
  // both, so 'abc' is logged as ['abc', 'abc']; without one, each proof has a default of its own.
  test.each([
    ['v5R1', WalletVersions.v5R1, false, undefined, ['ton-proof-any', 'solana-proof-any']],
    ['v4R2', WalletVersions.v4R2, false, 'abc', ['abc', 'abc']],
    ['v5R1Testnet', WalletVersions.v5R1, true, '', ['', '']],
  ] as const)('%s is signed in and connected', async (name, version, isTestnet, payload, payloads) => {
    const account = accountOf(sampleWallets[name], version);
    // The testnet form of an address is a different string, and token, connection and status are
    // all looked up by that string.
    const address = account.address.toString({ testOnly: isTestnet });
    expect(await enrol({ account, isTestnet, payload })).toEqual(success);
    expect(await signIns()).toMatchObject([{ ok: true, payloads }]);
    expect(getIsConnectAppReady(nuvelaUrl(isTestnet), address)).toBe(true);
    expect(queryClient.getQueryData(nuvelaStatusQuery(address, { isTestnet }).queryKey)?.state).toBe('need-phone');
  });

  test('finds its whole list in the cache, and is asked for its keys again only with an invitation', async () => {
    await control.cardUser({ address, sample: true });
    await enrol();
    // Taken from the cache without a request, so the enrolment itself must have put the list
    // there.
    const { accounts, prepaidCards } = queryClient.getQueryData(privateList.queryKey)!;
    expect([accounts.map(({ network }) => network), prepaidCards?.length]).toEqual([
      ['ton-mainnet', 'ton-mainnet', 'solana', 'ton-mainnet'],
      3,
    ]);
    expect(await enrol()).toEqual(success);
    // The second enrolment succeeded with the token at hand, so the count of key requests is still
    // one.
    expect(openKeys).toHaveBeenCalledTimes(1);

    await signIns();
    storeInviteId('stored');
    await enrol();
    storeInvitationId('dogs');
    await enrol({ inviteId: 'given' });
    // The inviteId sent is the one passed to enrol: 'stored' is in neither entry. The stored
    // invitation id 'dogs' goes along with it.
    expect((await signIns()).map(({ inviteId, invitationId }) => [inviteId, invitationId])).toEqual([
      [undefined, undefined],
      ['given', 'dogs'],
    ]);
  });

  // The last column tells whether the app still counts as connected after the failure. It is true
  // where the token request failed after the connection was made, and false where the enrolment
  // broke off earlier.
  test.each<[string, () => unknown, isConnected: boolean]>([
    ['ManifestFailed', () => control.cardSite({ down: true }), false],
    ['SignFailed', () => openKeys.mockRejectedValueOnce('canceled'), false],
    ['FetchTokenFailed', () => control.lose({ path: '/v2/user/wallet/connect' }), true],
    ['FetchTokenFailed', () => answers('/v2/user/wallet/connect', { ok: true }), true],
    ['ReplyItemsFailed', () => answers(MANIFEST, { ...manifest, url: '' }), false],
    ['FetchTokenFailed', () => answers(MANIFEST, { ...manifest, url: settings.WEBSITE_URL }), true],
  ])('has no token after %s, and the next try works', async (error, breakIt, isConnected) => {
    await breakIt();
    expect(await enrol()).toEqual(failure(error));
    expect([getNuvelaToken(address), getIsConnectAppReady(nuvelaUrl(false), address)]).toEqual([null, isConnected]);
    // Brings the site back for the first case. The other breaks are used up by the failed attempt
    // and need no undoing.
    await control.cardSite({});
    expect(await enrol()).toEqual(success);
  });

  test("signs in at nobody else's domain, whatever the service calls its own", async () => {
    await answers(MANIFEST, manifest);
    // The manifest names another domain, so the enrolment has to stop before any request with a
    // body goes out; the empty sent shows that no proof left the app.
    expect([await enrol({ payload: 'theirs' }), sent]).toEqual([failure('ManifestFailed'), []]);
  });

  test('keeps its new token when an earlier sign-in fails later', async () => {
    const call = hold('/v2/user/wallet/connect');
    const earlier = enrol();
    await call.reached;
    // Isn't held, since the hold is used up by the earlier call, so it gets a token while that
    // call still waits.
    await enrol();
    call.fail(new Error('No answer'));
    expect(await earlier).toEqual(failure('FetchTokenFailed'));
    // The late failure belongs to the earlier attempt and must not take away the token that the
    // second one stored.
    expect(getNuvelaToken(address)).not.toBeNull();
  });

  // An invitation makes the app sign in again although it has a token. Each row breaks that second
  // attempt at a different step, and the old token must survive it.
  test.each<[string, () => unknown]>([
    ['SignFailed', () => openKeys.mockRejectedValueOnce('canceled')],
    ['FetchTokenFailed', () => control.lose({ path: '/v2/user/wallet/connect' })],
    ['FetchTokenFailed', () => control.fault({ path: '/v2/user/wallet/connect', status: 503 })],
  ])('keeps its old token when an invitation ends with %s', async (error, breakIt) => {
    await enrol();
    const token = getNuvelaToken(address);
    await breakIt();
    expect([await enrol({ inviteId: 'given' }), getNuvelaToken(address)]).toEqual([failure(error), token]);
    expect(queryClient.getQueryData(status.queryKey)?.state).toBe('need-phone');
    // With the break used up, the same invitation brings a token that differs from the old one.
    expect([await enrol({ inviteId: 'given' }), getNuvelaToken(address)]).not.toContain(token);
  });

  // The three paths are the token request and the reads of status and list that follow it. The
  // wallet is removed while one of them is in flight, so whatever comes back later must not be
  // stored.
  test.each(['/v2/user/wallet/connect', '/account/state', '/v2/account/list'])(
    'leaves nothing behind when it is removed during %s',
    async (path) => {
      await control.cardUser({ address, sample: true });
      const call = hold(path);
      const enrolment = enrol();
      await call.reached;
      forgetNuvelaTokens([address]);
      forgetConnectedApps([address]);
      call.pass();
      await enrolment;
      // Looks by prefix in both the storage and the query cache, so a leftover under any such key
      // is found.
      expect(storage.keys().filter((key) => key.startsWith('nuvela'))).toEqual([]);
      expect(queryClient.getQueriesData({ queryKey: ['nuvela'] })).toEqual([]);
    },
  );

  test('keeps its new status when an older read ends later', async () => {
    const { promise, resolve } = Promise.withResolvers<{ state: 'need-enrollment' }>();
    // Starts a read of the same key whose answer the test controls. It begins before the enrolment
    // and ends after it, so its 'need-enrollment' is out of date on arrival and must not overwrite
    // 'need-phone'.
    const older = queryClient.prefetchQuery({ ...status, queryFn: () => promise });
    await enrol();
    resolve({ state: 'need-enrollment' });
    await older;
    expect(queryClient.getQueryData(status.queryKey)?.state).toBe('need-phone');
  });
});

describe('a hardware account', () => {
  const testDevice = new TestDevice(models.nano.phrase);
  // Commands go straight to a device simulated in this process, with no transport between.
  const device = createLedgerClient(async (command) => testDevice.exchange(command));
  function enrolmentOf(isTestnet: boolean) {
    const { wallet, keys } = numberedAccount(models.nano.phrase, 1, isTestnet);
    const account = { acc: 1, address: wallet.address.toString({ testOnly: isTestnet }), publicKey: keys.publicKey };
    const agreement = { holds: () => true };
    return { agreement, account, device, isTestnet, setConfirming: vi.fn(), onDeviceError: vi.fn() };
  }

  test.each([false, true])(
    'sends one entry, and has a token and a list of its own (testnet: %s)',
    async (isTestnet) => {
      const enrolment = enrolmentOf(isTestnet);
      const own = enrolment.account.address;
      expect(await enrollLedger(enrolment)).toEqual(success);
      expect(sent[0]!.body).toMatchObject({ stack: 'ton' });
      // One payload instead of the two of a software wallet: a hardware account proves its TON
      // address and has no Solana proof.
      expect(await signIns()).toMatchObject([{ ok: true, payloads: ['ton-proof-any'] }]);
      // Tokens are kept by address, so signing in with the device gives the sample wallet none.
      expect([!!getNuvelaToken(own), getNuvelaToken(address)]).toEqual([true, null]);
      expect(getIsConnectAppReady(nuvelaUrl(isTestnet), own)).toBe(true);

      // Gives accounts to the sample wallet, not to the hardware one, whose list must still come
      // back empty.
      await control.cardUser({ address, sample: true });
      expect((await read(nuvelaAccountsQuery(own, 'public', { isTestnet }))).accounts).toEqual([]);
    },
  );

  test('stores nothing when the device gives no proof', async () => {
    const enrolment = { ...enrolmentOf(false), device: { getAddressProof: () => Promise.reject(new Error('No')) } };
    expect(await enrollLedger(enrolment)).toEqual(failure('LedgerHandled'));
    // The prompt is raised and taken down again, also when the device refuses; otherwise a screen
    // would go on asking for a confirmation.
    expect(enrolment.setConfirming.mock.calls).toEqual([[true], [false]]);
    expect(enrolment.onDeviceError).toHaveBeenCalledOnce();
    expect([sent, getIsConnectAppReady(nuvelaUrl(false), enrolment.account.address)]).toEqual([[], false]);
  });
});

describe('with the sample', () => {
  let sample: Awaited<ReturnType<typeof control.cardUser>>;
  // Runs after the outer beforeEach, so the sample and the sign-in land on a service and a device
  // that were just reset.
  beforeEach(async () => {
    sample = await control.cardUser({ address, sample: true });
    await enrol();
  });

  test('the public list has the Solana account and no prepaid cards; profile and offer are read', async () => {
    const { accounts, prepaidCards } = await read(nuvelaAccountsQuery(address, 'public', mainnet));
    // The private list of the same sample has three prepaid cards. Here the field is undefined
    // rather than an empty list, so "not told" stays distinct from "none".
    expect([accounts.length, prepaidCards]).toEqual([4, undefined]);
    expect(await read(nuvelaProfileQuery(address, mainnet))).toMatchObject({ userId: sample.userId });
    expect((await read(nuvelaIbanQuery(address, mainnet))).enabled).toBe(true);
  });

  test('records are handed on whole, whatever is new in them, without other chains; one that lacks a balance fails the list', async () => {
    const [main] = queryClient.getQueryData(privateList.queryKey)!.accounts;
    // Each record is a real account from the cache with a few fields changed, so a result can be
    // traced to the change alone.
    const listOf = (...changes: object[]) =>
      answers('/v2/account/list', { ok: true, prepaidCards: [], list: changes.map((one) => ({ ...main, ...one })) });

    await listOf({ news: 1 }, { network: 'tron' }, { id: 'odd', network: 'ton-testnet', balance: '12.5' });
    // Three records go in and two come out: the one on tron is dropped. The balance '12.5' is read
    // as '0', while the unknown field news is kept.
    expect((await read(privateList)).accounts).toMatchObject([{ news: 1 }, { id: 'odd', balance: '0' }]);
    await listOf({ id: 'odd', balance: '12.5' });
    await read(privateList);
    // The two reads with the odd balance leave a single log entry between them.
    expect(getErrorLogs()).toMatchObject([{ additionalData: { accountId: 'odd' } }]);

    // Values that the app doesn't know, for type, state, brand and cards, have to come out exactly
    // as they went in.
    const cards = main!.cards!.map((card) => ({ ...card, status: 'REISSUED', schema: 'novel' }));
    const novel = { type: 'novel', state: 'NOVEL', brand: 'NOVEL', balance: '5', cards };
    await listOf({}, novel);
    expect((await read(privateList)).accounts).toMatchObject([{}, novel]);

    // One unusable record rejects the whole list, even beside a good one, because leaving it out
    // quietly would show too little money.
    for (const rubbish of [{ balance: undefined }, { cryptoCurrency: { ticker: 'USDT', decimals: 1e9 } }]) {
      await listOf({}, rubbish);
      await expect(read(privateList)).rejects.toThrow('Invalid card list response');
    }
    await answers('/v2/account/list', { ok: false, error: 'busy' });
    await expect(read(privateList)).rejects.toThrow('Error fetching card list: busy');
    // An error in the body isn't a refusal of the token, so the wallet stays signed in.
    expect(getNuvelaToken(address)).not.toBeNull();
  });

  test('events come in pages of forty', async () => {
    const feed = new InfiniteQueryObserver(queryClient, cardEventsQuery(address, sample.events[0]!.cardId!, mainnet));
    expect(entriesOf((await feed.refetch()).data)).toHaveLength(40);
    const { data, hasNextPage } = await feed.fetchNextPage();
    const own = sample.events.filter(({ cardId }) => cardId === sample.events[0]!.cardId);
    // The second page completes the list in the order of the sample, and no third is offered, so
    // this card has more than forty events and at most eighty.
    expect([entriesOf(data).map(({ event }) => event), hasNextPage]).toEqual([own, false]);
  });

  test.each([
    ['status', () => read(status)],
    ['list', () => read(privateList)],
    ['events', () => queryClient.fetchInfiniteQuery({ ...cardEventsQuery(address, 'a', mainnet), retry: false })],
  ])('a refused read of the %s takes the token, and with it the offer', async (_, reading) => {
    const offer = nuvelaIbanQuery(address, mainnet);
    // Puts an enabled offer into the cache, so that the { enabled: false } found later must come
    // from the refusal.
    await read(offer);
    await control.cardRevoke({ address });
    await expect(reading()).rejects.toThrow('Unauthorized');
    const left = [status, offer].map(({ queryKey }) => queryClient.getQueryData<unknown>(queryKey));
    // Status and offer are replaced by the answers for somebody signed out, not removed, so they
    // can be looked up without another request.
    expect([getNuvelaToken(address), ...left]).toEqual([null, { state: 'need-enrollment' }, { enabled: false }]);
    expect(getErrorLogs()).toMatchObject([{ additionalData: { statusCode: 401 } }]);
    await enrol();
    // Goes through the cache on purpose: after the new sign-in, the { enabled: false } left there
    // has to count as out of date.
    expect((await fetchOnce(offer)).enabled).toBe(true);
  });

  test('a read that keeps failing is logged once, until it has worked again', async () => {
    // The service fails twice and is read twice, so each call uses up exactly the failures it
    // asked for.
    const failTwice = async (code: number) => {
      await control.fault({ path: '/account/state', status: code, times: 2 });
      for (const _ of [1, 2]) await expect(read(status)).rejects.toThrow();
    };
    await failTwice(503);
    await failTwice(500);
    await read(status);
    await failTwice(500);
    // Six failed reads give three entries: one for the pair of 503, one for the first pair of 500
    // because the code changed, and one for the last pair because a read had worked in between.
    expect(getErrorLogs()).toMatchObject([503, 500, 500].map((statusCode) => ({ additionalData: { statusCode } })));
  });

  test("a merchant's name can't begin a line of its own, which would pass for the payment", async () => {
    await control.cardPayment({ address, amount: '900', currency: 'EUR', merchant: 'Shop \n\u202e1.00 EUR' });
    expect((await fetchPaymentOtp(getNuvelaToken(address)!, false))?.merchant?.cleanName).toBe('Shop 1.00 EUR');
  });

  test('a payment is answered once', async () => {
    const token = getNuvelaToken(address)!;
    const { id } = await control.cardPayment({ address, amount: '12.50', currency: 'EUR' });
    expect(await fetchPaymentOtp(token, false)).toMatchObject({ txnId: id, status: 'PENDING' });
    // An unknown token yields null instead of an error.
    expect(await fetchPaymentOtp('stale', false)).toBeNull();
    const answer = (accept: boolean) => fetchOtpAnswer({ id, accept, token, isTestnet: false });
    // The elements run in order, so the refusal is first and the later consent is turned down with
    // 'already_rejected'.
    expect([await answer(false), await answer(true)]).toEqual([{ ok: true }, { ok: false, error: 'already_rejected' }]);
  });

  test('a prepaid card with money stops a deletion, and so does one that cannot be read', async () => {
    // A real prepaid card serves as the pattern; check changes nothing but its balance and empties
    // the list of accounts, so the outcome rests on that card.
    const [card] = queryClient.getQueryData(privateList.queryKey)!.prepaidCards!;
    const check = async (fiatBalance: string) => {
      await answers('/v2/account/list', { ok: true, list: [], prepaidCards: [{ ...card, fiatBalance }] });
      return findCardFunds(account, mainnet);
    };
    expect(await check('0.00')).toBeNull();
    // One cent is enough to stop the deletion.
    expect(await check('0.01')).toMatchObject({ title: 'This wallet still holds funds, so it was not deleted' });
    // An unreadable balance throws instead of giving null, since null would mean that nothing is
    // left to lose.
    await expect(check('abc')).rejects.toThrow();

    await control.cardRevoke({ address });
    await answers('/v2/public/accounts', { ok: true, accounts: [] });
    // Without a token the prepaid cards can't be read, and the public list is empty. The result
    // still isn't null: what can't be checked counts as a reason to stop.
    expect(await findCardFunds(account, mainnet)).not.toBeNull();
  });
});

test("money on a Solana account stops a deletion beside another wallet of the key, whose own list doesn't have it", async () => {
  const sibling = accountOf(sampleWallets.v4R2, WalletVersions.v4R2);
  // Both wallets are in the app and share a key. Nobody has signed in here, as this test stands
  // outside the block with the sample.
  setAppState({ addresses: [account, sibling], selected: 0 }, false);
  // The account is registered to the wallet being deleted. That the sibling stays in the app must
  // not make its single USDC pass as still within reach.
  await control.cardAccount({ address, ticker: 'USDC', balance: '1' });
  expect(await findCardFunds(account, mainnet)).not.toBeNull();
});
