/*
 * Tests how orders are loaded and what is objected to before signing, against a local network that
 * answers the app's requests. Messages made by small helpers go through `attempt`, which returns a
 * refusal as a value, or through `load`, which throws it; the second group then turns objections
 * into text and compares them. The chain, the query cache and the block numbers are shared by all
 * tests, and some of them fund wallets or make blocks. The last test spends the sample wallet's
 * tokens, so tests that count on the full balance have to come before it.
 */
import { afterAll, beforeAll, describe, expect, it, onTestFinished, vi } from 'vitest';
import { setAddressFormatsHistory } from '@/core/preferences/addressFormats';
import { settings } from '@/core/settings';
import { t } from '@/i18n/t';
import { createLedgerJettonOrder, createSimpleLedgerOrder } from '@/navigation/orders/createLedgerOrder';
import { createJettonOrder } from '@/navigation/orders/createOrder';
import type { Order, OrderMessage } from '@/navigation/params/transfer';
import { setLastBlock } from '@/sync/blocks/lastBlock';
import { setNewestBlock } from '@/sync/blocks/newestBlock';
import { queries } from '@/sync/cache/queries';
import { fetchOnce, queryClient } from '@/sync/cache/queryClient';
import { type ChainConfig, chainConfigQuery } from '@/sync/chain/chainConfig';
import { fetchGaslessConfig } from '@/sync/transfers/gasless';
import { fetchFrom } from '@/testing/fetchFrom';
import { personOf } from '@/testing/paymentRig';
import { Address } from '@/ton/address';
import { beginCell } from '@/ton/cell/Builder';
import { Cell } from '@/ton/cell/Cell';
import { toNano } from '@/ton/coins';
import { commentBody } from '@/ton/comment';
import {
  JETTON_TRANSFER,
  jettonTransferBody,
  readJettonTransfer,
  USDE_WITHDRAWAL,
} from '@/ton/contracts/jettonTransfer';
import { OperationType } from '@/ton/messageBody';
import { internal } from '@/ton/tlb/message';
import { storeStateInit } from '@/ton/tlb/stateInit';
import { WalletVersions } from '@/ton/wallets/versions';
import { unitsText } from '@/ui/format/amountTexts';
import { type Person, people, sampleWallets, sendFrom } from '../../../../../localnet/people';
import { type Localnet, startLocalnet } from '../../../../../localnet/start';
import { dollarMaster } from '../../../../../localnet/ton/genesis';
import { createJetton, jettonTransfer, jettonWalletInit, mint, walletOf } from '../../../../../localnet/ton/jettons';
import { ledgerRequest } from './ledgerRequest';
import type { LoadedTransfer } from './loadedTransfer';
import { LoadRefusal, loadTransfer } from './loadTransfer';
import { objectionsTo } from './objections';
import { callsCardAccount, callsContract } from './summary';
import { withTokensAtHand } from './tokensAtHand';

const network = { isTestnet: false };
const me = sampleWallets.v5R1.wallet.address;
/** The same key on a hardware wallet, with as many dollars. */
const device = sampleWallets.v4R2.wallet.address;
const alice = people.alice.wallet.address;
const restricted = people.restricted.wallet.address;
/**
 * A well-formed address with nothing behind it: the tests expect it to have no history and no
 * code.
 */
const nobody = new Address(0, new Uint8Array(32).fill(7));
/** What the sample wallet holds, in base units. */
const DOLLARS = 1_250_000_000n;

let localnet: Localnet;
let config: ChainConfig;

beforeAll(async () => {
  // The clock stands still, and with it the fee for storage.
  const now = Math.floor(Date.now() / 1000);
  localnet = await startLocalnet({ port: 0, pace: 0, now: () => now });
  // Has to come before the chain's config is fetched below, or that request would go past the
  // local network.
  vi.stubGlobal('fetch', fetchFrom(localnet));
  // Tells the app which block is the latest. Tests that create jettons set it again, so that the
  // loader looks at a block that has them.
  setLastBlock(network, localnet.world.ton.mainnet.newest.seqno);
  config = await fetchOnce(chainConfigQuery(network));
  // The device gets the 1250 USDT that the sample wallet has, so a case counted in `DOLLARS` comes
  // out the same on both. The blocks made afterwards let the tokens arrive.
  await localnet.control.fund({ address: `${device}`, amount: `${DOLLARS}`, jetton: `${dollarMaster.mainnet}` });
  await localnet.control.blocks({ count: 5 });
}, 120_000);
afterAll(async () => {
  queryClient.clear();
  await localnet.close();
});

/**
 * One nanoton without a body unless told otherwise; `more` is spread last and wins. A string is
 * passed on unchanged, which lets a test choose the form of the address or give one that is none.
 */
const pay = (to: Address | string, amount = 1n, more?: Partial<OrderMessage>): OrderMessage => ({
  target: to.toString(),
  amount,
  amountAll: false,
  payload: null,
  stateInit: null,
  ...more,
});
const dollarWallet = (owner = me) => walletOf(localnet.world.ton.mainnet, dollarMaster.mainnet, owner)!;
/**
 * The message goes to the sender's own jetton wallet with 0.1 coins, and the recipient appears
 * only in the body. `from` has to be the wallet that loads the order: for another owner's jetton
 * wallet the loader reports no token.
 */
function dollars(amount: bigint, to = alice, from = me): OrderMessage {
  const wallet = dollarWallet(from);
  return pay(wallet, toNano('0.1'), { payload: jettonTransfer({ wallet, from, to, amount }).body });
}
/**
 * Reads the token transfer and writes it again with another address for the coins left over, while
 * the coins sent along become `amount`. The message must already hold a readable transfer, which
 * the assertions take for granted.
 */
const leaving = (amount: bigint, responseDestination: Address, message: OrderMessage): OrderMessage => ({
  ...message,
  amount,
  payload: jettonTransferBody({ ...readJettonTransfer(message.payload!)!, responseDestination }),
});
/** Of what a time lock held. */
const release = (destination: Address, responseDestination: Address | null = me) => {
  // Starts from an ordinary transfer of 5 base units and changes the two addresses; the second
  // argument of the writer then makes it a withdrawal. A null response address is allowed, for the
  // case that must be refused.
  const tokens = { ...readJettonTransfer(dollars(5n).payload!)!, destination, responseDestination };
  return pay(dollarWallet(), 1n, { payload: jettonTransferBody(tokens, USDE_WITHDRAWAL) });
};
const burn = (amount: bigint) => {
  // Follows the jetton standard's order of fields: operation, query id, amount, response address.
  // `burn` goes to the same wallet contract as a transfer, so both draw on one balance.
  const body = beginCell().storeUint(0x595f07bc, 32).storeUint(0, 64).storeCoins(amount).storeAddress(me);
  return pay(dollarWallet(), toNano('0.1'), { payload: body.endCell() });
};
const times = (count: number, message: (index: number) => OrderMessage) =>
  Array.from({ length: count }, (_, index) => message(index));

/**
 * Fields of the order mixed with options of `attempt`, which takes its own out and spreads the
 * rest over the order.
 */
type More = Partial<Order> & {
  text?: string;
  version?: WalletVersions;
  isGasless?: boolean;
  isExact?: boolean;
  isLedger?: boolean;
  payer?: Person;
};

/**
 * Hands back whatever the loader gives, refusals included, so that tests can look into them. Each
 * call has a fresh signal that nobody aborts.
 */
async function attempt(messages: OrderMessage[], more: More = {}) {
  const { text, version = WalletVersions.v5R1, isGasless, isExact, isLedger, payer, ...order } = more;
  // A given payer wins over `version`, but the account's version is still taken from `version`: a
  // payer of another kind needs both set. The device path uses only the public key, from which
  // `ledgerRequest` derives the address.
  const { address, publicKey } = (payer ?? (version === WalletVersions.v5R1 ? sampleWallets.v5R1 : sampleWallets.v4R2))
    .wallet;
  const account = { address, addressString: `${address}`, publicKey, version, isLedger: false };
  // A null relay means that the fee is paid in coins.
  const relay = isGasless ? await fetchGaslessConfig(false) : null;
  const options = { config, relay, bounceableFormat: false, signal: new AbortController().signal };
  if (!isLedger) {
    return loadTransfer({ account, network, text, isExact, order: { type: 'order', messages, ...order } }, options);
  }
  // Only the first message goes to the device, so callers ask `fitsDevice` before they choose this
  // path with a list.
  const [message] = messages;
  const body = createSimpleLedgerOrder({ ...message!, text });
  // `order` is spread over the body, so its fields replace those made from the message. `type`
  // comes last, because a caller may have passed 'order' there.
  return loadTransfer(
    ledgerRequest({ acc: 0, address: `${device}`, publicKey }, network, { ...body, ...order, type: 'ledger' }),
    options,
  );
}

/** A device signs one message, and no extra currency. */
const fitsDevice = ([message, ...others]: OrderMessage[]) => !!message && others.length === 0 && !message.extraCurrency;

/**
 * For tests that need a loaded transfer: a refusal fails them with its own title instead of a
 * later error about missing fields.
 */
async function load(messages: OrderMessage[], more?: More): Promise<LoadedTransfer> {
  const result = await attempt(messages, more);
  if (result instanceof LoadRefusal) throw new Error(result.title);
  return result;
}

describe('loading', { timeout: 60_000 }, () => {
  const invalid = { title: 'Invalid transaction', message: 'Please check the transaction details' };
  const tooLarge = { ...invalid, message: 'This transaction is too large to send' };
  // It announces a forward payload that isn't there. A jetton wallet doesn't look, and pays.
  const garbled = beginCell()
    .storeUint(JETTON_TRANSFER, 32)
    .storeUint(0, 64)
    .storeCoins(DOLLARS)
    .storeAddress(alice)
    .storeAddress(me)
    .storeBit(false)
    .storeCoins(0n)
    .storeBit(true)
    .endCell();
  // Repeats the index up to 200 characters, '12 12 12 ' and so on for 12. The texts have to
  // differ, because equal cells are stored once and 255 equal comments would take little room.
  const comment = (index: number) => commentBody(''.padEnd(200, `${index} `));

  // Messages come from functions because the table is built before `beforeAll` has started the
  // network, when no jetton wallet can be looked up yet. The counts probe both limits: 5 messages
  // are too many for V4 and 256 for V5, whereas 255 pass the count and fail only by their size.
  it.each<[string, () => OrderMessage[], More, object]>([
    ['no messages', () => [], {}, invalid],
    ['five messages of a V4 wallet', () => times(5, () => pay(alice)), { version: WalletVersions.v4R2 }, invalid],
    ['256 messages', () => times(256, () => pay(alice)), {}, invalid],
    ['a target that is none', () => [pay('alice')], {}, { title: 'Invalid address' }],
    ['such a target in a batch', () => [pay(alice), pay('alice')], {}, invalid],
    ['a negative amount', () => [pay(alice, -1n)], {}, invalid],
    ['a state that is none', () => [pay(alice, 1n, { stateInit: Cell.EMPTY })], {}, invalid],
    ['the whole balance in a batch', () => [pay(alice, 0n, { amountAll: true }), pay(alice)], {}, invalid],
    [
      "tokens whose transfer can't be read",
      () => [pay(alice), pay(dollarWallet(), 1n, { payload: garbled })],
      {},
      invalid,
    ],
    ["a time lock's tokens for somebody else", () => [release(dollarMaster.mainnet, alice)], {}, invalid],
    ["a time lock's tokens for nobody", () => [pay(alice), release(dollarMaster.mainnet, null)], {}, invalid],
    ['an extra currency that tokens lose', () => [{ ...dollars(5n), extraCurrency: { 100: 1n } }], {}, invalid],
    ['a time that has passed', () => [pay(alice)], { validUntil: 1_000_000_000 }, { title: 'Request expired' }],
    ['255 long comments', () => times(255, (index) => pay(alice, 1n, { payload: comment(index) })), {}, tooLarge],
    ['one comment that no node takes', () => [pay(alice)], { text: 'a'.repeat(70_000) }, tooLarge],
    ['one that no cell holds', () => [pay(alice)], { text: 'a'.repeat(200_000) }, tooLarge],
    ["somebody else's name", () => [pay(alice)], { domain: 'boris.ton' }, { title: 'Invalid domain' }],
    ["nobody's name", () => [pay(alice)], { domain: 'nobody.ton' }, { title: 'Invalid domain' }],
    ['a name in another zone', () => [pay(alice)], { domain: 'alice.org' }, { title: 'Invalid domain' }],
  ])('refuses an order with %s', async (_, messages, more, refusal) => {
    // What a device could sign is tried a second time as a hardware wallet's order, and must be
    // refused in the same words. Coins are not offered as a way out, since no relay was involved.
    for (const isLedger of fitsDevice(messages()) ? [false, true] : [false]) {
      expect(await attempt(messages(), { ...more, isLedger })).toMatchObject({ ...refusal, canPayInCoins: false });
    }
  });

  it("offers to pay in coins after the relay's refusal, and when it can't be reached", async () => {
    const path = '/gasless/mainnet/estimate';
    // The relay answers here but declines. The 503 further down is set for three requests, so that
    // a repeated try meets it too.
    await localnet.control.fault({ path, status: 200, body: { ok: false, error: 'x' } });
    expect(await attempt([dollars(5n)], { isGasless: true })).toMatchObject({ canPayInCoins: true });
    await localnet.control.fault({ path, status: 503, times: 3 });
    const tryLater = { title: t('transfer.error.gaslessTryLater'), canPayInCoins: true };
    expect(await attempt([dollars(5n)], { isGasless: true })).toMatchObject(tryLater);

    // Of the whole balance its commission has to be left.
    const { messages, fees } = await load([dollars(DOLLARS)], { isGasless: true });
    // The amount shrinks to make room: with a commission of 50_000n, 1_249_950_000n of the
    // 1_250_000_000n would be sent.
    expect(messages[0]?.token?.amount).toBe(DOLLARS - fees.value);
    // Nobody who names an amount pays another one.
    const bills = [
      { amount: DOLLARS, isExact: true },
      { amount: DOLLARS - 1n, isExact: false },
    ];
    // The first bill is the whole balance but marked as exact, the second is one base unit below
    // it. Neither may be reduced, and neither leaves enough for the commission, so both are
    // refused with coins as the alternative.
    for (const { amount, isExact } of bills) {
      expect(await attempt([dollars(amount)], { isGasless: true, isExact })).toMatchObject({ canPayInCoins: true });
    }
  });

  it('offers no payment in coins to somebody who has none', async () => {
    // This wallet gets dollars but no coins, so the way out that the previous test expects would
    // lead nowhere.
    const payer = personOf('poor', WalletVersions.v5R1);
    const { address } = payer.wallet;
    await localnet.control.fund({ address: `${address}`, amount: `${DOLLARS}`, jetton: `${dollarMaster.mainnet}` });
    await localnet.control.blocks({ count: 5 });
    await localnet.control.fault({ path: '/gasless/mainnet/estimate', status: 200, body: { ok: false, error: 'x' } });
    const message = dollars(5n, alice, address);
    expect(await attempt([message], { isGasless: true, payer })).toMatchObject({ canPayInCoins: false });
    // With the relay answering again, the same message loads: lacking coins is no obstacle while
    // the fee is paid in the token.
    const { fees } = await load([message], { isGasless: true, payer });
    expect(fees.type).toBe('gasless');
  });

  it("takes a name for the name of the token's recipient", async () => {
    // The message itself goes to a jetton wallet, so the name has to be compared with the
    // recipient inside the body. Comparing it with the target would refuse this order.
    const { messages } = await load([dollars(5n)], { domain: 'alice.ton' });
    expect(messages[0]?.parties.asks?.recipient).toMatchObject({
      address: alice,
      domain: 'alice.ton',
      bounceable: false,
    });
  });

  it('needs no server to name a jetton, and shows base units of one that is described elsewhere', async () => {
    const chain = localnet.world.ton.mainnet;
    const bean = createJetton(chain, { symbol: 'BEAN', decimals: '2' });
    // Its description is only a link, so the chain holds neither symbol nor decimals for it.
    const linked = createJetton(chain, { uri: 'https://leaf.test/jetton.json' });
    await localnet.control.blocks({ count: 1 });
    for (const master of [bean, linked]) mint(chain, master, me, 5_000_000n);
    await localnet.control.blocks({ count: 6 });
    // Without this the loader could look at a block from before the two jettons were minted.
    setLastBlock(network, chain.newest.seqno);

    const shown = async (master: Address) => {
      const wallet = walletOf(chain, master, me)!;
      const { body } = jettonTransfer({ wallet, from: me, to: alice, amount: 5_000_000n });
      const token = (await load([pay(wallet, toNano('0.1'), { payload: body })])).messages[0]!.token!;
      // Turns the special spaces of formatted numbers into plain ones, so that the expected
      // strings can be typed normally.
      return unitsText(token.amount, token.content).replace(/\s/g, ' ');
    };
    // Clears what earlier tests have cached, and the fault below takes the metadata server away,
    // so that the names can come only from the chain.
    queryClient.removeQueries({ queryKey: ['jettons'] });
    await localnet.control.fault({ path: '/jettons/metadata', status: 500, times: 3 });
    // The same 5_000_000n reads differently by decimals: six give 5, two give 50 000, and without
    // a description the base units are shown as they are.
    expect(await Promise.all([dollarMaster.mainnet, bean, linked].map(shown))).toEqual([
      '5 USDT',
      '50 000 BEAN',
      '5 000 000 base units',
    ]);
  });

  it('refuses unclaimed tokens without their claim: no contract is there to send them', async () => {
    const chain = localnet.world.ton.mainnet;
    const master = createJetton(chain, { symbol: 'DROP' });
    setLastBlock(network, (await localnet.control.blocks({ count: 2 })).seqno);
    const wallet = walletOf(chain, master, me)!;
    const listed = { jetton: { address: `${master}` }, walletAddress: { address: `${wallet}` }, balance: '7' };
    // Puts the unclaimed balance of 7 straight into the cache, as if a server had listed it. No
    // tokens are minted on the chain.
    queryClient.setQueryData(queries.mintless(`${me}`), [listed]);
    const { body } = jettonTransfer({ wallet, from: me, to: alice, amount: 3n });
    // The claim goes in as the custom payload, and the state beside it brings the contract that
    // can take it. The plain body for the same 3n has neither and is refused, although the list
    // promises 7.
    const payload = jettonTransferBody({ ...readJettonTransfer(body)!, customPayload: Cell.EMPTY });
    const stateInit = beginCell()
      .storeWritable(storeStateInit(jettonWalletInit(master, me)))
      .endCell();

    const refused = await attempt([pay(wallet, toNano('0.1'), { payload: body })]);
    expect(refused).toMatchObject({ title: t('transfer.notEnoughJettonsTitle') });
    const { messages } = await load([pay(wallet, toNano('0.1'), { payload, stateInit })]);
    expect(messages[0]?.token).toMatchObject({ amount: 3n, balance: 7n });
  });

  it('knows tokens that have just come, though a server names an older block', async () => {
    // Fetched before the tokens are sent, to be replayed below as the answer of a server that lags
    // behind.
    const latest = await fetch(`${settings.TON_MAINNET_URL}/block/latest`);
    const payer = personOf('newcomer', WalletVersions.v5R1);
    const owner = payer.wallet.address;
    await localnet.control.fund({ address: `${owner}`, amount: '5', jetton: `${dollarMaster.mainnet}` });
    const { seqno } = await localnet.control.blocks({ count: 5 });
    // The app already knows of a newer block than the replayed answer names. The tokens are found
    // only if that knowledge wins.
    setNewestBlock(network, { seqno, lastUtime: 0 });
    await localnet.control.fault({ path: '/block/latest', status: 200, body: await latest.json(), times: 1 });
    const { messages } = await load([dollars(5n, alice, owner)], { payer });
    expect(messages[0]?.token).toMatchObject({ amount: 5n, balance: 5n });
  });

  it("doesn't take a message to another's jetton wallet for tokens", async () => {
    const { messages } = await load([dollars(5n, alice, alice)]);
    expect(messages[0]?.token).toBeNull();
  });

  it('names the token of a jetton wallet that gives none away, and lets what a time lock held leave for others', async () => {
    // The first message has no body and the second returns tokens to the jetton's master, so both
    // name the jetton but give no amount. The third releases 5n for alice, and the last goes to an
    // ordinary wallet.
    const { messages } = await load([pay(dollarWallet()), release(dollarMaster.mainnet), release(alice), pay(alice)]);
    expect(messages.map(({ addr, token }) => [addr.jetton?.content?.symbol, token?.amount])).toEqual([
      ['USDT', undefined],
      ['USDT', undefined],
      ['USDT', 5n],
      [undefined, undefined],
    ]);
  });

  it('takes every body but a comment for a contract call, also one that tokens take along', async () => {
    const unknown = beginCell().storeUint(0x12345678, 32).endCell();
    const bodies = [
      null,
      Cell.EMPTY,
      commentBody(''),
      commentBody('Hi'),
      unknown,
      beginCell().storeRef(unknown).endCell(),
    ];
    const tokens = readJettonTransfer(dollars(5n).payload!)!;
    // Each body is tried twice: as the message's own, and as what a token transfer hands on to the
    // recipient.
    const carriers = [
      (payload: Cell | null) => pay(alice, 1n, { payload }),
      (forwardPayload: Cell | null) => ({ ...dollars(5n), payload: jettonTransferBody({ ...tokens, forwardPayload }) }),
    ];
    for (const carrier of carriers) {
      const { messages } = await load(bodies.map(carrier));
      // No body, an empty cell and both comments are no calls. A cell without bits but with a
      // reference isn't empty, and counts as one.
      expect(messages.map(callsContract)).toEqual([false, false, false, false, true, true]);
    }
  });

  it("tells a call to one's card account that the app can't read, and may pay that out", async () => {
    // Everything after the operation is the same in each body, so a difference in the result comes
    // from the operation alone.
    const call = (operation: number) => {
      const body = beginCell().storeUint(operation, 32).storeUint(0, 64);
      return body.storeCoins(1n).storeCoins(2n).storeCoins(3n).endCell();
    };
    const { NuvelaAccountTopUp, NuvelaAccountLimitsChange, VeskarStakingWithdraw } = OperationType;
    const operations = [0x12345678, VeskarStakingWithdraw, NuvelaAccountTopUp, NuvelaAccountLimitsChange];
    const bodies = [...operations.map(call), commentBody('Top Up')];
    const { messages } = await load([...bodies.map((payload) => pay(alice, 1n, { payload })), pay(nobody)]);
    // Alice's address plays the card account. `nobody` isn't in the set, and its message has no
    // body either.
    const accounts = new Set([`${alice}`]);
    const mayPayOut = messages.map((message) => callsCardAccount(message, accounts, network));
    // The unknown operation and the staking withdrawal raise the warning. The top-up, the change
    // of limits, the comment and the bare payment don't.
    expect(mayPayOut).toEqual([true, true, false, false, false, false]);
  });

  it('has messages bounce only where there is code to take them, and always at the own jetton wallet', async () => {
    // Reads the flag from the draft, which is what gets signed, not from the order.
    const bounces = async (message: OrderMessage) => (await load([message])).draft.messages[0]?.bounce;
    const plain = (address: Address) => address.toString({ bounceable: false });
    const stateInit = beginCell().storeWritable(storeStateInit(people.alice.wallet.init)).endCell();
    // With code at the target, the bounceable and the raw form bounce and the plain form doesn't.
    // An empty address bounces only when the message brings its state. The own jetton wallet
    // bounces even in the plain form, and so do tokens for an empty address, since their message
    // goes to that wallet.
    expect(await bounces(pay(alice))).toBe(true);
    expect(await bounces(pay(alice.toRawString()))).toBe(true);
    expect(await bounces(pay(plain(alice)))).toBe(false);
    expect(await bounces(pay(nobody))).toBe(false);
    expect(await bounces(pay(nobody, 1n, { stateInit }))).toBe(true);
    expect(await bounces(pay(plain(dollarWallet())))).toBe(true);
    expect(await bounces(dollars(5n, nobody))).toBe(true);

    // Registered before the history is changed, so that it is emptied again even if an expectation
    // fails.
    onTestFinished(() => setAddressFormatsHistory({}));
    setAddressFormatsHistory({ [alice.toString()]: { lastUsedBounceableFormat: false } });
    // The form last used for an address overrules the one in the order for payments and comments,
    // but a contract call bounces all the same.
    expect(await bounces(pay(alice))).toBe(false);
    expect(await bounces(pay(alice, 1n, { payload: commentBody('Hi') }))).toBe(false);
    expect(await bounces(pay(alice, 1n, { payload: beginCell().storeUint(0x12345678, 32).endCell() }))).toBe(true);
  });
});

describe('checks', { timeout: 60_000 }, () => {
  // Lays the changes over the state that came with the transfer, so one loaded transfer can be
  // checked with other balances and times. A stop is written with its message, any other objection
  // by its title alone.
  const said = (transfer: LoadedTransfer, changes: { balance?: bigint; now?: number } = {}) =>
    objectionsTo(transfer, { ...transfer.state, ...changes }).map((objection) =>
      objection.type === 'stop' ? [objection.title, objection.message].filter(Boolean).join(': ') : t(objection.title),
    );
  const self = "You can't send coins to yourself";
  const zero = 'You are trying to send zero coins';
  const noTokens = 'Not enough tokens: You are trying to send more tokens than you have';
  const testnet = 'This address is for testnet';
  const barred = "This address can't receive coins";
  const lacking = (diff: string) =>
    `Insufficient REZA to cover the gas fee: Please top up your wallet with REZA (at least ${diff} REZA more is needed) and try again`;
  const forTestnet = (address: Address) => address.toString({ testOnly: true });

  // The functions take the payer's address, so that a case can be built for the device too. The
  // fourth column is needed only where the device says something else, as for a stranger without
  // history.
  it.each<[string, (me: Address) => OrderMessage[], string[], string[]?]>([
    ['a payment', () => [pay(alice)], []],
    ['a payment to a stranger', () => [pay(nobody)], [], ['This wallet has no history']],
    ['the whole balance', () => [pay(alice, 0n, { amountAll: true })], []],
    ['an extra currency alone', () => [pay(alice, 0n, { extraCurrency: { 100: 1n } })], []],
    ['too much to oneself', (me) => [pay(forTestnet(me), toNano('251'))], [self, lacking('1.01'), testnet]],
    ['nothing to a barred test address', () => [pay(forTestnet(restricted), 0n)], [zero, testnet, barred]],
    ['no tokens to oneself', (me) => [dollars(0n, me, me)], [self, "Unfortunately you can't send zero coins"]],
    ['all tokens, to a barred recipient', (me) => [dollars(DOLLARS, restricted, me)], [barred]],
    ['the rest for a barred recipient', (me) => [leaving(toNano('1'), restricted, dollars(5n, alice, me))], [barred]],
    ['more tokens than there are', (me) => [dollars(DOLLARS + 1n, alice, me)], [noTokens]],
    ['the same in two halves', () => [dollars(DOLLARS / 2n), dollars(DOLLARS / 2n + 1n)], [noTokens]],
    ['one half sent and one burnt', () => [dollars(DOLLARS / 2n), burn(DOLLARS / 2n + 1n)], [noTokens]],
    [
      'a barred batch',
      () => [pay(restricted, toNano('126')), pay(forTestnet(restricted), toNano('126'))],
      [barred, testnet, barred, lacking('2.01')],
    ],
    ['a batch of nothing', () => [pay(me, 0n), pay(alice, 0n)], [zero]],
  ])('of %s come in their order, on both kinds of wallet', async (_, messages, expected, onDevice = expected) => {
    // Amounts are summed over the batch: halves of 625_000_000n and 625_000_001n come to one base
    // unit more than the balance. Expected texts stand in the order in which they must appear, and
    // a repeated one counts as often as it occurs.
    expect(said(await load(messages(me)))).toEqual(expected);
    if (fitsDevice(messages(device))) {
      const transfer = await load(messages(device), { isLedger: true });
      // The device's balance is set to 250 coins here, so the sums match the other wallet: 251 and
      // a small fee lack 1.01 after rounding up, and two times 126 lack 2.01.
      expect(said(transfer, { balance: toNano('250') })).toEqual(onDevice);
    }
  });

  it('know a testnet address that tokens are for', async () => {
    const tokens = { target: forTestnet(alice), amount: 5n, tonAmount: 1n, txAmount: toNano('0.1') };
    // The message's target is the jetton wallet, which says nothing of the recipient's form. That
    // the address was for testnet has to travel beside it as `isTestOnly`.
    const { messages, isTestOnly } = createJettonOrder(
      { ...tokens, wallet: dollarWallet(), responseTarget: me },
      false,
    );
    expect(said(await load(messages, { isTestOnly }))).toEqual([testnet]);
    const input = { ...tokens, wallet: dollarWallet(device), responseTarget: device };
    const onDevice = createLedgerJettonOrder(input, false);
    // The payment to alice only fills the list: the fields of `onDevice` are spread over what is
    // made from it, target and payload included.
    expect(said(await load([pay(alice)], { ...onDevice, type: 'order', isLedger: true }))).toEqual([testnet]);
  });

  it('name what is lacking for amount and fee, with storage up to the expiry', async () => {
    const amount = toNano('1');
    for (const messages of [[pay(alice, amount)], [pay(alice, toNano('0.4')), pay(alice, toNano('0.6'))]]) {
      const transfer = await load(messages);
      // Exactly amount plus fee isn't enough, because storage goes on costing until the order
      // expires. That remainder is tiny and is rounded up to 0.01; 1000 nanotons more cover it.
      const needed = amount + transfer.fees.value;
      expect(said(transfer, { balance: 1n })).toEqual([lacking('1.01')]);
      expect(said(transfer, { balance: needed })).toEqual([lacking('0.01')]);
      expect(said(transfer, { balance: needed + 1000n })).toEqual([]);
    }
    const all = await load([pay(alice, 0n, { amountAll: true })]);
    // When the whole balance is sent no amount is compared, but the balance must still pay the
    // fee: one nanoton below it is objected to.
    expect(said(all, { balance: all.fees.value - 1n })).toEqual([expect.stringContaining('Insufficient REZA')]);
  });

  it('ask for no coins where the relay is paid, but for its commission', async () => {
    const transfer = await load([dollars(1_000_000n)], { isGasless: true });
    const message = transfer.messages[0]!;
    // Copies the transfer with another token balance, which spares loading it again and leaves the
    // original as it was.
    const holding = (balance: bigint) => ({
      ...transfer,
      messages: [{ ...message, token: { ...message.token!, balance } }],
    });
    expect(transfer.fees).toEqual({ type: 'gasless', value: 50_000n });
    expect(said(transfer, { balance: 0n })).toEqual([]);
    // Amount and commission come to 1_050_000n. With 20_000n at hand 1_030_000n are missing, shown
    // as 1.03; with 1_000_000n only the commission of 0.05 is.
    expect(said(holding(20_000n))).toEqual(['Not enough USDT: 0.05 USDT in fees required to send, missing 1.03 USDT']);
    expect(said(holding(1_000_000n))).toEqual([
      'Not enough USDT: 0.05 USDT in fees required to send, missing 0.05 USDT',
    ]);
  });

  it('test the time again', async () => {
    const validUntil = localnet.world.now() + 60;
    const transfer = await load([pay(alice)], { validUntil });
    expect(said(transfer)).toEqual([]);
    // The expiry itself is already too late: an order valid until a second is refused in that
    // second.
    expect(said(transfer, { now: validUntil })).toEqual(['Request expired']);
  });

  // The last one, since it spends.
  it('count tokens that are being sent or burnt as gone, once, from the block in which it leaves the wallet', async () => {
    const chain = localnet.world.ton.mainnet;
    // Both are loaded before anything is spent, so they carry the old balance and depend on
    // `withTokensAtHand` to bring it up to date.
    const [rest, more] = await Promise.all([load([dollars(DOLLARS - 5n)]), load([dollars(DOLLARS - 4n)])]);
    // Together these take 5n from the wallet, one part by transfer and one by burning, so `DOLLARS
    // - 5n` still fits exactly and `DOLLARS - 4n` is one unit too much.
    const earlier = [dollars(2n), burn(3n)].map(({ amount: value, payload: body }) =>
      internal({ to: dollarWallet(), value, body }),
    );
    sendFrom(chain, sampleWallets.v5R1, localnet.world.now(), ...earlier);
    // Makes the blocks one at a time, to look at each stage while the two messages are on their
    // way. Counting the tokens twice in any block would stop the smaller transfer, and missing
    // them would let the larger one through.
    for (let blocks = 0; blocks < 3; blocks++) {
      const { seqno } = chain.makeBlock();
      const saidThen = async (one: LoadedTransfer) =>
        said(await withTokensAtHand(one, seqno, new AbortController().signal));
      expect([await saidThen(rest), await saidThen(more)]).toEqual([[], [noTokens]]);
    }
  });
});
