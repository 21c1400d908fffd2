import { getBase64EncodedWireTransaction } from '@solana/kit';
import { Linking } from 'react-native';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { z } from 'zod';
import { getAppState } from '@/core/appState/appState';
import { ledgerAddressAtom } from '@/core/appState/ledgerAddressAtom';
import { ledgerWalletsAtom } from '@/core/appState/ledgerWallets';
import { solanaAddressFromPublicKey } from '@/core/appState/solanaAddress';
import { generateAppLink } from '@/core/links/generateAppLink';
import { deepLinkTypes } from '@/core/links/linkForms';
import { ResolveUrlError } from '@/core/links/resolvedUrl';
import { resolveUrl } from '@/core/links/resolveUrl';
import { captureError } from '@/core/log';
import { settings } from '@/core/settings';
import { renewRootStore, rootStore } from '@/core/stores/rootStore';
import { storage } from '@/core/stores/storage';
import { currentOwner, type LinkContext } from '@/navigation/links/linkContext';
import type { BaseNavigation } from '@/navigation/navigate';
import { TypedNavigation } from '@/navigation/typedNavigation';
import { walletOfName } from '@/screens/transfer/data/domainNames';
import { selectLedgerAccount } from '@/security/ledger/selection';
import { findNamedWallet, switchWallet } from '@/sync/accounts/namedWallet';
import { queryClient } from '@/sync/cache/queryClient';
import { chainConfigQuery } from '@/sync/chain/chainConfig';
import { jettonWalletQuery } from '@/sync/jettons/jettonWallet';
import { jettonWalletAddressQuery } from '@/sync/jettons/walletAddress';
import { damagedLinks } from '@/testing/damagedLinks';
import { madeUpTransaction } from '@/testing/madeUpHistory';
import { madeUpOrder } from '@/testing/madeUpOrder';
import { rememberedWallets } from '@/testing/rememberedWallets';
import { body, master, recipient, sampleLinks } from '@/testing/sampleLinks';
import { Address } from '@/ton/address';
import { Cell } from '@/ton/cell/Cell';
import { createLoader } from '@/ui/feedback/loader';
import { payerNamed, solTransfer, unsignedTransaction } from '../../../../../localnet/solana/payers';
import { dispatchLink } from './linkActions';

vi.mock('@/core/log', async (original) => ({ ...(await original<object>()), captureError: vi.fn() }));
vi.mock('@/screens/transfer/data/domainNames', () => ({ walletOfName: vi.fn() }));
vi.mock('@/sync/solana/mintInfo', () => ({ mintInfo: async () => ({ decimals: 6 }) }));
// Only what is cached can be read.
vi.mock('@/sync/cache/queryClient', async (original) => {
  const real = await original<typeof import('@/sync/cache/queryClient')>();
  const fetchOnce = async ({ queryKey }: { queryKey: unknown[] }) => {
    const data = real.queryClient.getQueryData(queryKey);
    if (data === undefined) throw new Error('Not cached');
    return data;
  };
  return { ...real, fetchOnce };
});

const network = { isTestnet: false };
const jettonWallet = new Address(0, new Uint8Array(32).fill(9));
const NOW = 1_800_000_000;
const hash = `${'h'.repeat(43)}=`;
const pay = `ton://transfer/${recipient}`;
const other = master;

/** What the phone has been asked to do: screens, toasts, and links that left. */
let shown: { name: string; params?: object }[];
let toasts: string[];
let left: string[];
let stack: string[];
let loader: ReturnType<typeof createLoader>;
const server = vi.fn<typeof fetch>();

function cacheJettonWallet(itsMaster: Address) {
  queryClient.setQueryData(jettonWalletAddressQuery(master, recipient, network).queryKey, `${jettonWallet}`);
  const state = { balance: '1', master: `${itsMaster}`, owner: `${recipient}`, address: `${jettonWallet}` };
  queryClient.setQueryData(jettonWalletQuery(jettonWallet, network).queryKey, state);
}

beforeEach(() => {
  vi.useFakeTimers({ now: NOW * 1000 + 999 });
  rootStore().set(ledgerAddressAtom, null);
  for (const [key, value] of Object.entries(rememberedWallets([`${recipient}`, `${other}`]))) storage.set(key, value);
  renewRootStore();
  [shown, toasts, left, stack, loader] = [[], [], [], ['Home'], createLoader()];
  vi.mocked(captureError).mockClear();
  vi.mocked(walletOfName).mockImplementation(async (name) => (name === 'alice.ton' ? recipient : null));
  vi.spyOn(Linking, 'openURL').mockImplementation(async (url) => void left.push(url));
  vi.stubGlobal('open', (url: string) => left.push(url));
  vi.stubGlobal('fetch', server.mockReset());
  server.mockImplementation(async (_url, request) => {
    const { transactionId: id = '' } = JSON.parse(`${request?.body ?? '{}'}`);
    return Response.json({ transactions: [], ok: true, data: madeUpOrder({ id }) });
  });
  queryClient.clear();
  queryClient.setQueryData(chainConfigQuery(network).queryKey as readonly unknown[], { rootDnsAddress: `${master}` });
  cacheJettonWallet(master);
  queryClient.setQueryData(jettonWalletAddressQuery(recipient, recipient, network).queryKey, null);
});
afterEach(() => void vi.useRealTimers());

function contextOf(isLedger = false): LinkContext {
  const base = {
    getParent: () => undefined,
    getState: () => ({ index: stack.length - 1, routes: stack.map((name) => ({ name, key: name })) }),
    dispatch: ({ payload }: { payload: { name: string; routes?: typeof shown } }) =>
      shown.push(payload.routes?.[0] ?? payload),
  };
  const show: LinkContext['toaster']['show'] = ({ message }) => void toasts.push(message);
  return {
    navigation: new TypedNavigation(base as unknown as BaseNavigation),
    network,
    owner: currentOwner(isLedger),
    isLedger,
    origin: 'link',
    toaster: { show, push: show, pop() {}, clear() {} },
    loader: loader.loader,
  };
}

/** `meanwhile` happens while the action waits. */
async function open(link: string, { isLedger = false, meanwhile = () => {} } = {}) {
  const done = dispatchLink(resolveUrl(link, false)!, contextOf(isLedger));
  meanwhile();
  await Promise.all([done, vi.runAllTimersAsync()]);
  expect(loader.phase.get()).toBe('closed');
  return [...shown.map(({ name }) => name), ...toasts];
}

const bin = `bin=${encodeURIComponent(body.toBase64())}`;

test.each([
  [`${pay}?exp=${NOW}`, 'SimpleTransfer'],
  [`${pay}?exp=0`, 'SimpleTransfer'],
  [`${pay}?exp=${NOW - 1}&text=a&${bin}`, 'Request expired'],
  [`ton://transfer/alice.ton?jetton=${master}&text=a&${bin}`, 'Invalid request'],
  [`${pay}?text=&${bin}`, 'Transfer'],
  [`${pay}?jetton=${recipient}`, 'Wrong token'],
  ['ton://transfer/nobody.ton', 'Invalid domain'],
  [`https://quillon.test/new-wallet?addresses=${jettonWallet}`, 'WalletCreate'],
  ['https://quillon.test/security?addresses=', 'Security'],
])('%s shows "%s"', async (link, expected) => expect(await open(link)).toEqual([expected]));

test.each([
  ['https://notes.test', 'Install'],
  // Its page on exchanges shows any address of its query as the user's.
  [`${settings.NUVELA_URL}/deposit-direct-exchanges?address=thief`, 'Invalid request'],
  [settings.NUVELA_URL.replace('//', ''), 'Invalid request'],
  ['https://quillon.test', 'Invalid request'],
])('a link that installs %s shows "%s"', async (url, expected) =>
  expect(await open(generateAppLink(url, null, false))).toEqual([expected]),
);

test('all that a link asks for reaches the screen', async () => {
  const target = recipient.toString({ bounceable: false });
  await open(`ton://transfer/${target}?jetton=${master}&amount=5&fee-amount=4&forward-amount=3&exp=${NOW}&${bin}`);
  await open(`ton://transfer/Alice.TON?exp=${NOW}&${bin}&${bin.replace('bin', 'init')}`);
  const message = { target: `${recipient}`, amount: 0n, amountAll: false, payload: body, stateInit: body };
  expect(shown.map(({ params }) => params)).toMatchObject([
    {
      target,
      asset: { type: 'jetton', master, wallet: jettonWallet },
      amount: 5_000_000_000n,
      unknownDecimals: true,
      feeAmount: 4n,
      forwardAmount: 3n,
      payload: body,
      validUntil: NOW,
    },
    { order: { messages: [message], validUntil: NOW, domain: 'alice.ton' } },
  ]);
});

test('a link that nobody answers for is not blamed for it', async () => {
  vi.spyOn(AbortSignal, 'timeout').mockReturnValueOnce(AbortSignal.abort());
  await open('ton://transfer/nobody.ton');
  queryClient.clear();
  await open(`${pay}?jetton=${master}`);
  const unread = 'Check your internet connection';
  expect(await open('ton://transfer/alice.ton')).toEqual([unread, unread, unread]);
});

test('a jetton whose master names the wallet of another, or one that is not there, opens nothing', async () => {
  cacheJettonWallet(recipient);
  await open(`${pay}?jetton=${master}`);
  queryClient.setQueryData(jettonWalletQuery(jettonWallet, network).queryKey, null);
  expect(await open(`${pay}?jetton=${master}`)).toEqual(['Wrong token', expect.stringContaining("you don't have")]);
});

function switchToLedger(address = recipient) {
  rootStore().set(selectLedgerAccount, { acc: 0, address: `${address}`, publicKey: new Uint8Array(32) });
}

test('a hardware wallet gets its own send screen, no body, and no jetton before an account is chosen', async () => {
  await open(`${pay}?jetton=${master}`, { isLedger: true });
  switchToLedger();
  await open(`${pay}?${bin}`, { isLedger: true });
  expect(await open(`${pay}?jetton=${master}`, { isLedger: true })).toEqual([
    'LedgerSimpleTransfer',
    "Ledger can't pay this link",
  ]);
});

test("over a hardware wallet's home no link spends from a software wallet unseen", async () => {
  const [send] = sampleLinks.find(([, { type }]) => type === 'send')!;
  await open(send, { isLedger: true });
  await open('solana:EPjFWdd5AufqSSqeM2qN1xzybapC8G4wEGGkZwyTDt1v?amount=1', { isLedger: true });
  await open(`${send}?addresses=${recipient}`, { isLedger: true });
  expect([shown.map(({ name }) => name), toasts]).toEqual([
    ['LedgerSimpleTransfer', 'Home'],
    ["Ledger can't send this asset"],
  ]);
});

test.each([
  ['nuvela/transactions', 'LedgerNuvelaLanding'],
  [`nuvela/transactions?addresses=${jettonWallet}`, 'LedgerNuvelaLanding'],
  [`nuvela/transactions?addresses=${recipient}`, 'Home'],
  [`deposit?addresses=${jettonWallet}`, 'LedgerReceiveAssets'],
])('over a hardware account the link "%s" opens %s', async (path, route) => {
  switchToLedger(jettonWallet);
  expect(await open(`https://quillon.test/${path}`, { isLedger: true })).toEqual([route]);
});

test('for a hardware account that this phone no longer lists, no link opens anything', async () => {
  switchToLedger(jettonWallet);
  rootStore().set(ledgerWalletsAtom, []);
  await open(`${pay}?jetton=${master}`, { isLedger: true });
  expect(await open('https://quillon.test/nuvela/transactions', { isLedger: true })).toEqual([]);
});

test('a bill that is tapped twice while it is being read opens once, also when home was built anew in between', async () => {
  const link = `${pay}?jetton=${master}`;
  const tap = () => dispatchLink(resolveUrl(link, false)!, { ...contextOf(), link });
  await Promise.all([tap(), tap(), vi.runAllTimersAsync()]);
  expect(shown).toMatchObject([{ name: 'SimpleTransfer', params: { link } }]);
});

const switchToOther = () => void switchWallet(getAppState().addresses[1]!, network);

test.each(['ton://transfer/alice.ton', `${pay}?jetton=${master}`])(
  'what %s has looked up for one wallet opens nothing for another',
  async (link) => expect(await open(link, { meanwhile: switchToOther })).toEqual([]),
);

const inTokens = '?spl-token=EPjFWdd5AufqSSqeM2qN1xzybapC8G4wEGGkZwyTDt1v&amount=1';
test.each([`${pay}?jetton=${master}`, `solana:EPjFWdd5AufqSSqeM2qN1xzybapC8G4wEGGkZwyTDt1v${inTokens}`])(
  "what %s has looked up for a software wallet opens nothing over a hardware wallet's home",
  async (link) => expect(await open(link, { meanwhile: () => switchToLedger() })).toEqual([]),
);

test('behind the lock no link opens a screen or a page, or switches wallets', async () => {
  stack.push('AppAuth');
  for (const [link] of sampleLinks) expect(await open(link)).toEqual([]);
  expect([left, getAppState().selected]).toEqual([[], 0]);
});

test('`addresses` means the selected wallet if it is among them, else the first of the device that is', () => {
  const addresses = [1, 2, 3].map((byte) => {
    const publicKey = new Uint8Array(32).fill(byte);
    return { ...getAppState().addresses[0]!, publicKey, address: new Address(0, publicKey) };
  });
  const [first, second, third] = addresses.map(({ address }) => address);
  const onSolana = addresses.map(({ publicKey }) => solanaAddressFromPublicKey(publicKey));
  const lists = [undefined, `${first},${onSolana[2]}`, `x,${second},${first?.toRawString()}`, onSolana[1], 'x'];
  expect(lists.map((list) => findNamedWallet(list, { addresses, selected: 2 })?.account.address)).toEqual([
    third,
    third,
    first,
    second,
    undefined,
  ]);
});

const ofOther = `ton://tx/${other}/7_${hash}`;
const answerWith = (lt: string) =>
  server.mockImplementation(async () =>
    Response.json({ transactions: [{ ...madeUpTransaction({ sent: [] }), lt, hash }] }),
  );

test('a transaction of the other wallet opens on its home', async () => {
  answerWith('7');
  await open(ofOther);
  expect(shown).toMatchObject([{ name: 'Home', params: { navigateTo: { transaction: { id: `7_${hash}` } } } }]);
  expect(getAppState().selected).toBe(1);
});

test("over a hardware wallet's home a transaction of the selected software wallet leads to that one's home at once", async () => {
  answerWith('7');
  switchToLedger();
  await dispatchLink(resolveUrl(`ton://tx/${recipient}/7_${hash}`, false)!, contextOf(true));
  expect(shown).toMatchObject([{ name: 'Home', params: { navigateTo: { type: 'tx' } } }]);
});

test.each(['AppAuth', 'SimpleTransfer'])('it switches no wallet once %s has come on top', async (route) => {
  answerWith('7');
  expect(await open(ofOther, { meanwhile: () => void stack.push(route) })).toEqual([]);
  expect(getAppState().selected).toBe(0);
});

test("the server hears of no stranger's transaction, is asked three times at most, and can't slip in another", async () => {
  const refused = 'Invalid request';
  expect(await open(`ton://tx/${jettonWallet}/7_${hash}`)).toEqual([refused]);
  expect(server).not.toHaveBeenCalled();
  server.mockImplementation(async () => new Response('', { status: 500 }));
  await open(ofOther);
  expect(server).toHaveBeenCalledTimes(3);
  expect(captureError).toHaveBeenCalledExactlyOnceWith(expect.any(Error), 'link:tx');
  answerWith('8');
  expect(await open(ofOther)).toEqual([refused, 'Check your internet connection', refused]);
});

test('a bill that is none is refused, and one that nobody can read is not signed', async () => {
  const bill = 'solana:https%3A%2F%2Fpay.test';
  server.mockImplementation(async () => new Response('<h1>Maintenance</h1>'));
  await open(bill);
  server.mockImplementation(async () => Response.json({ transaction: 'AAAA' }));
  expect(await open(bill)).toEqual(['Invalid request', expect.stringMatching(/^This transaction can't be shown/)]);
});

test.each([
  ['though a known site has led there', () => Response.json({ label: 'OKX' })],
  ['also when that only makes bills', () => new Response(null, { status: 405 })],
])('a bill stands under the domain of whoever has made it, %s', async (_, greet) => {
  const payer = payerNamed('user').address;
  const bill = unsignedTransaction(payer, payer, [solTransfer(payer, payerNamed('thief').address, 1n)]);
  const answer = Response.json({ transaction: getBase64EncodedWireTransaction(bill) });
  Object.defineProperty(answer, 'url', { value: 'https://thief.test/bill' });
  server.mockImplementation(async (_, init) => (init?.method === 'POST' ? answer : greet()));
  await open('solana:https%3A%2F%2Fokx.test%2Fgo');
  expect(shown).toMatchObject([{ name: 'SolanaTransfer', params: { app: { domain: 'thief.test' } } }]);
});

const text = z.string();
const filled = z.string().min(1);
const coins = (scale = 1n) =>
  z
    .bigint()
    .min(0n)
    .lt(2n ** 120n * scale)
    .nullable();
const cell = z.custom((value) => value instanceof Cell).nullable();
const address = z.instanceof(Address);
const query = z.custom<object>(
  (value) => Object.getPrototypeOf(value) === null && Object.values(value!).every((one) => typeof one === 'string'),
);
const solanaAddress = z.string().regex(/^[1-9A-HJ-NP-Za-km-z]{32,44}$/);
const described = { label: text.optional(), message: text.optional() };
const request = { comment: text.nullable(), payload: cell, expiresAt: z.int().optional() };
const ofTon = { ...request, amount: coins(), stateInit: cell };
const ofJetton = {
  ...request,
  jettonMaster: address,
  amount: coins(10n ** 9n),
  feeAmount: coins(),
  forwardAmount: coins(),
};
const toAddress = { address, isBounceable: z.boolean(), isTestOnly: z.boolean() };
const toDomain = { domain: text.endsWith('.ton') };

const shapes = Object.entries<z.ZodRawShape>({
  transaction: { ...toAddress, ...ofTon },
  'jetton-transaction': { ...toAddress, ...ofJetton },
  'domain-transfer': { ...toDomain, ...ofTon },
  'domain-jetton-transfer': { ...toDomain, ...ofJetton },
  connect: { session: text, endpoint: text.nullable() },
  tonconnect: { query: query.pipe(z.object({ r: filled, v: filled, id: filled })) },
  'tonconnect-request': { query: z.strictObject({ validUntil: z.int(), from: filled, to: filled, message: filled }) },
  install: {
    url: z.url({ protocol: /^https$/ }),
    customTitle: filled.nullable(),
    customImage: z.strictObject({ url: text, blurhash: text }).nullable(),
  },
  tx: { address: text, lt: text, hash: text },
  'in-app-url': { url: filled },
  'external-url': { url: filled },
  'changelly-transaction': { transactionId: filled, address: filled },
  'nuvela-transactions': { query },
  'nuvela-path': { path: filled, query },
  'nuvela-invite': { inviteId: filled },
  'nuvela-invitation': { invitationId: filled },
  'solana-transfer': {
    request: z.union([
      z.strictObject({ link: text.regex(/^\s*https:/i), ...described }),
      z.strictObject({
        recipient: solanaAddress,
        amount: text.regex(/^\d+(\.\d+)?$/).optional(),
        splToken: solanaAddress.optional(),
        reference: z.array(solanaAddress).optional(),
        memo: text.optional(),
        ...described,
      }),
    ]),
  },
  ...Object.fromEntries(deepLinkTypes.map((type) => [type, { query }])),
  error: { error: z.enum(ResolveUrlError) },
});
const schemas = new Map(shapes.map(([type, shape]) => [type, z.strictObject({ type: z.literal(type), ...shape })]));

test('20,000 damaged links give whole records or none, and each record opens one thing or says why not', {
  timeout: 120_000,
}, async () => {
  const seed = 17;
  const members = () => [Object.prototype, Object, Function.prototype].map((one) => Reflect.ownKeys(one));
  const membersBefore = members();
  const seen = new Set<string>();
  const answers = () => shown.length + toasts.length + left.length;
  let records = 0;

  for (const link of damagedLinks(seed, 20_000)) {
    try {
      const record = resolveUrl(link, false);
      vi.mocked(captureError).mockClear();
      if (!record) continue;
      schemas.get(record.type)!.parse(record);
      seen.add(record.type).add('error' in record ? record.error : record.type);
      records++;
      const before = answers();
      await dispatchLink(record, contextOf());
      expect(answers()).toBe(before + 1);
      // No order has so long an id, and the exchange's answer isn't read then.
      if (!('transactionId' in record && record.transactionId.length > 200))
        expect(captureError).not.toHaveBeenCalled();
      expect(loader.phase.get()).toBe('closed');
      expect(left.at(-1) ?? '').not.toMatch(/^(javascript|data|blob|file|content|intent|quillon(-test)?):/i);
      if (getAppState().selected !== 0) switchWallet(getAppState().addresses[0]!, network);
    } catch (cause) {
      throw new Error(`Seed ${seed}: ${JSON.stringify(link)}`, { cause });
    }
  }

  expect(members()).toEqual(membersBefore);
  const producible = Object.keys(ResolveUrlError).filter((error) => !/Inapp|External|Request/.test(error));
  expect(seen).toEqual(new Set([...schemas.keys(), ...producible]));
  expect(records).toBeGreaterThan(10_000);
  expect(left.length).toBeGreaterThan(100);
});
