/*
 * Runs requests from a test app through the handlers, from the sealed message to the answer which
 * that app hears. `overBridge` files a request and `pressRows` opens what waits, while `byLink`
 * goes to a screen without a row. The screens are arrays that collect their parameters, and a test
 * plays the user by calling the callbacks it finds there. The device, the app and the arrays are
 * new for each test, and what is heard is compared whole in nearly all of them, so that a second
 * answer fails the test.
 */
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { getCurrentAddress } from '@/core/appState/appState';
import { setLastReturnStrategy } from '@/core/links/lastReturnStrategy';
import { renewRootStore } from '@/core/stores/rootStore';
import { storage, storagePersistence } from '@/core/stores/storage';
import type { LinkContext } from '@/navigation/links/linkContext';
import type { HomeParams } from '@/navigation/params/home';
import type { TonConnectSignParams } from '@/navigation/params/tonconnect';
import type { TransferParams } from '@/navigation/params/transfer';
import { tryResolveTonconnectRequest } from '@/screens/links/open/data/actions/tonconnectRequest';
import { removeConnectApp } from '@/sync/tonconnect/connectedApps';
import { forgetConnectedApps, getLastEventId } from '@/sync/tonconnect/stores';
import { type ConnectedWebApp, connectApp, freshDevice, mine, other, stranger } from '@/testing/connectRig';
import { toBase64 } from '@/ton/bytes';
import { writeBoc } from '@/ton/cell/boc';
import { commentBody } from '@/ton/comment';
import { handleMessage } from './handleMessage';
import { openPendingRequest } from './openPendingRequest';
import { pendingRequestsOf } from './pendingRequests';
import { disconnectApp } from './sessions';

/**
 * In seconds, as the requests state their times. The faked clock takes milliseconds, hence the
 * factor of 1000 wherever it is set.
 */
const NOW = 1_800_000_000;
/**
 * With room for 4 messages, the table's request with 5 is one too many.
 */
const wallet = { address: mine, isTestnet: false, maxMessages: 4 };
/**
 * Three different cells, so that an answer shows which of them it was made from.
 */
const [comment, body, external] = [commentBody('Hello'), commentBody('body'), commentBody('whole message')];
const message = { address: `${stranger}`, amount: '5' };

let app: ConnectedWebApp;
let toasts: string[];
let transfers: TransferParams[];
let signings: TonConnectSignParams[];
let homes: HomeParams[];

beforeEach(async () => {
  // Only `Date` is faked. Timeouts and promises run on, so a test can await what the app hears
  // without moving a clock.
  vi.useFakeTimers({ now: NOW * 1000, toFake: ['Date'] });
  await freshDevice();
  app = connectApp();
  [toasts, transfers, signings, homes] = [[], [], [], []];
});
afterEach(() => void vi.useRealTimers());

const showError = (text: string) => void toasts.push(text);
const navigation = {
  navigateTransfer: (params: TransferParams) => void transfers.push(params),
  navigateTonConnectSign: (params: TonConnectSignParams) => void signings.push(params),
  navigateAndReplaceHome: (params: HomeParams) => void homes.push(params),
};

/**
 * The parameters travel as a list with one text. A string goes in as it is, which lets '{' arrive
 * as broken JSON, and anything else is serialized first.
 */
const asking =
  (method: string) =>
  (params: unknown, id: number | string = 7) => ({
    method,
    params: [typeof params === 'string' ? params : JSON.stringify(params)],
    id,
  });
const [transfer, signData] = [asking('sendTransaction'), asking('signData')];
const payment = transfer({ messages: [message] });
/**
 * The id is text here although requests are sent with the number 7: answers give it back as a
 * string.
 */
const error = (code: number, message: string, id = '7') => ({ id, error: { code, message } });

/**
 * Each message comes as event 42, the id that is later looked up as the last one read.
 */
const overBridge = (request: unknown, from = app) =>
  handleMessage({ id: '42', data: JSON.stringify({ from: from.id, message: from.seal(request) }) }, wallet, showError);
const waiting = () => pendingRequestsOf(`${mine}`);
/**
 * The list is read once, before the loop. Opening a request may drop it, but that stores a new
 * array, so no row is skipped.
 */
function pressRows() {
  for (const request of waiting()) openPendingRequest(request, { wallet, navigation, showError });
}

/**
 * `changes` replaces members of the link itself, not of the sealed request inside it. Unchanged,
 * the link holds for 300 seconds and names the wallet by its raw address.
 */
function byLink(request: unknown, changes: object = {}, from = app) {
  const query = {
    validUntil: NOW + 300,
    from: from.id,
    to: mine.toRawString(),
    message: from.seal(request),
    ...changes,
  };
  const toaster = { show: ({ message }: { message: string }) => showError(message) };
  const context = { navigation, toaster, network: { isTestnet: false }, isLedger: false } as unknown as LinkContext;
  tryResolveTonconnectRequest({ type: 'tonconnect-request', query }, context);
}

/**
 * Plays a payment that went through: `onSigned` gets the whole message and its body, and
 * `callback` then reports that body. The closing call with `false` must not send a refusal after
 * the result.
 */
function confirm({ onSigned, callback }: TransferParams) {
  onSigned!(external, body);
  callback!(true, body);
  // As the screen does when it closes.
  callback!(false, null);
}

const withMessage = (changes: object) => ({ messages: [{ ...message, ...changes }] });
const withMembers = (members: object) => ({ messages: [message], ...members });
/**
 * Stands for the toast that is built from the answer's own text, so the tables needn't repeat it.
 * Being a symbol, it can't be mistaken for a literal toast.
 */
const QUOTED = Symbol('a toast that quotes the text');

/**
 * In each row `text` is what the app hears and `toast` what the user sees. A row without a toast
 * expects none. Rows with two faults also pin which one is reported: a bad amount wins over a bad
 * time, unless the time is bad and the message with the bad amount is the second.
 */
const badTransfers: [name: string, params: unknown, text: string, toast?: string | typeof QUOTED][] = [
  ['no JSON', '{', 'Bad request', QUOTED],
  ['null', null, 'Bad request', QUOTED],
  ['no list', { messages: {} }, 'Bad request', QUOTED],
  ['too many messages', { messages: Array(5).fill(message) }, 'Bad request', QUOTED],
  ['no address', withMessage({ address: undefined }), 'Bad request', QUOTED],
  ...['', 5, '-1', '0x10', '1e9', '1.5', ' 1', `${2n ** 120n}`].map((amount): (typeof badTransfers)[number] => [
    `the amount ${JSON.stringify(amount)}`,
    withMessage({ amount }),
    'Invalid amount',
    QUOTED,
  ]),
  ['a raw address', withMessage({ address: stranger.toRawString() }), 'Invalid address', QUOTED],
  ['a payload that is no bag', withMessage({ payload: 'AAAA' }), 'Invalid payload', QUOTED],
  ['two roots', withMessage({ payload: toBase64(writeBoc([comment, body])) }), 'Invalid payload', QUOTED],
  ['a state that is no text', withMessage({ stateInit: 1 }), 'Invalid state init', QUOTED],
  ['a bad amount and time', { messages: [{}], valid_until: 'soon' }, 'Invalid amount', QUOTED],
  ['a bad time, then a bad amount', { messages: [message, {}], valid_until: null }, 'Invalid valid until', QUOTED],
  ['the other network', withMembers({ network: '-3' }), 'Invalid selected network', QUOTED],
  ['a time that has passed', { messages: [], valid_until: NOW - 1 }, 'Request timed out'],
  ['no messages', { messages: [], valid_until: 0 }, 'No messages'],
  ['a sender that is no address', withMembers({ from: 'me' }), 'Invalid from address', 'Invalid sender address'],
  ['another sender', withMembers({ from: `${other}` }), 'Invalid from address', 'Wrong sender'],
  ...[{ 100: '-1' }, { '07': '1' }, { [2 ** 32]: '1' }, ['1']].map((extra_currency): (typeof badTransfers)[number] => [
    `the currencies ${JSON.stringify(extra_currency)}`,
    withMessage({ extra_currency }),
    'Failed to parse message',
    'Invalid request',
  ]),
];

const text = { type: 'text', text: 'Hello' };
/**
 * Has the same columns as the transfers, but is run over the bridge only.
 */
const badSignings: typeof badTransfers = [
  ['no JSON', '{', 'Bad request', QUOTED],
  ['a list', [], 'Invalid params', QUOTED],
  ['another type', { type: 'json' }, 'Invalid sign data type', QUOTED],
  ['an empty text', { type: 'text', text: '' }, 'Invalid text content', QUOTED],
  ['no bytes', { type: 'binary' }, 'Invalid binary content', QUOTED],
  ['no Base64', { type: 'binary', bytes: '$' }, 'Invalid base64 binary content', QUOTED],
  ['no schema', { type: 'cell', cell: comment.toBase64() }, 'Invalid cell schema', QUOTED],
  ['no cell', { type: 'cell', schema: 'x' }, 'Invalid cell data', QUOTED],
  ['no bag', { type: 'cell', schema: 'x', cell: 'AAAA' }, 'Invalid cell format', QUOTED],
  ['the other network', { ...text, network: '-3' }, 'Invalid network', 'Wrong network'],
  ['another signer', { ...text, from: other.toRawString() }, 'Invalid from address', 'Wrong sender'],
];

async function expectRefused(text: string, toast?: string | typeof QUOTED) {
  // Exactly one answer with code 1 may be heard, so a request refused on arrival must not be
  // refused again when rows are pressed.
  expect(await app.takeHeard()).toEqual([error(1, text)]);
  // For 'Invalid amount', `QUOTED` expects 'Error occurred: Invalid amount', a string expects
  // itself, and no toast expects an empty list.
  expect(toasts).toEqual(toast === QUOTED ? [`Error occurred: ${text}`] : toast ? [toast] : []);
  expect([...waiting(), ...transfers, ...signings]).toEqual([]);
}

const ways: [name: string, send: (request: unknown) => void, decline: string][] = [
  [
    'over the bridge',
    (request) => {
      // A request that is refused on arrival leaves no row, and pressing then does nothing.
      overBridge(request);
      pressRows();
    },
    'Wallet declined request',
  ],
  ['by link', byLink, 'Wallet declined the request'],
];

describe.each(ways)('%s', (_way, send, decline) => {
  test.each(badTransfers)('a transfer with %s is refused once', async (_name, params, text, toast) => {
    send(transfer(params));
    await expectRefused(text, toast);
  });

  test('a transfer reaches the confirmation whole, and is answered with the last message that was posted', async () => {
    // Holds what should vanish on the way: an empty state, a currency with the amount 0 and a
    // member that isn't known. Of the two currencies only 100 with 9n is left in the order.
    const rich = {
      ...message,
      payload: comment.toBase64(),
      stateInit: '',
      extra_currency: { 100: '9', 7: '0' },
      more: 1,
    };
    send(transfer({ messages: [message, rich], valid_until: NOW + 60, network: '-239', from: `${mine}`, more: 1 }));
    const plain = { target: `${stranger}`, amount: 5n, amountAll: false, payload: null, stateInit: null };
    expect(transfers.map(({ order }) => order)).toEqual([
      {
        type: 'order',
        messages: [plain, { ...plain, payload: comment, extraCurrency: { 100: 9n } }],
        validUntil: NOW + 60,
        app: { title: 'Shop', domain: 'shop.example', url: 'https://shop.example' },
      },
    ]);
    // Signing takes the request off the list before any answer goes out, so that it can't be paid
    // from there a second time.
    transfers[0]!.onSigned!(external, body);
    expect([waiting(), await app.takeHeard()]).toEqual([[], []]);
    // The user has tried again, and the first of the two went through.
    transfers[0]!.onSigned!(comment, comment);
    // `body` is that of the first try, so the answer has to be `external` and not `comment`,
    // though `comment` was signed later.
    transfers[0]!.callback!(true, body);
    expect(await app.takeHeard()).toEqual([{ id: '7', result: external.toBase64() }]);
  });

  test('a request opens one screen, whose closing declines it', async () => {
    send(payment);
    // Pressing again and following a link with the same request must both find the open screen.
    // The length of 1 proves it for either way of arrival.
    pressRows();
    byLink(payment);
    expect(transfers).toHaveLength(1);
    transfers[0]!.callback!(false, null);
    expect([waiting(), await app.takeHeard()]).toEqual([[], [error(300, decline)]]);
  });
});

test.each(badSignings)('data to sign with %s is refused once', async (_name, params, text, toast) => {
  overBridge(signData(params));
  pressRows();
  await expectRefused(text, toast);
});

test('data to sign reaches its screen with the members that we do not know, and the next request stays', async () => {
  const payload = { ...text, from: mine.toRawString(), note: 'unread' };
  overBridge(signData(payload));
  pressRows();
  const { data, callback } = signings[0]!;
  // The unknown `note` has to reach the screen, since the whole payload is what the user signs.
  // The id has become text by then.
  expect(data).toMatchObject({ request: { params: [payload], id: '7' }, address: `${mine}` });
  callback({ id: '7', result: 'signed' });
  overBridge({ ...payment, id: 8 });
  // A screen that answers twice must not touch the request filed in between. That 8 still waits is
  // shown by the refusal of 9 and by the list.
  callback({ id: '7', result: 'once more' });
  overBridge({ ...payment, id: 9 });
  expect(await app.takeHeard()).toEqual([{ id: '7', result: 'signed' }, error(0, 'Request already pending', '9')]);
  expect(waiting()).toMatchObject([{ id: '8' }]);
});

test('a request is checked again when it is opened', async () => {
  overBridge(transfer(withMembers({ valid_until: NOW + 60 })));
  // The request was good when it was filed and runs out one second before the row is pressed, so
  // only the check at opening can refuse it.
  vi.setSystemTime((NOW + 61) * 1000);
  pressRows();
  await expectRefused('Request expired', 'Request expired');
});

// The columns are whether a screen has the first request, the id of the second, the answers heard,
// and the id that is left waiting.
test.each([
  ['gives way to the next', false, 8, [error(1, 'Request timed out')], '8'],
  // Its answer would pass for the next request's, whose payment may still run.
  ['gives way without a word to one with its id', false, 7, [], '7'],
  ['keeps its place while a screen has it', true, 8, [error(0, 'Request already pending', '8')], '7'],
])('a request that has expired %s', async (_, isOpen, id, answers, left) => {
  const expiring = transfer(withMembers({ valid_until: NOW + 4 }));
  overBridge(expiring);
  if (isOpen) pressRows();
  // The first request ended at NOW + 4, so at NOW + 10 it is 6 seconds too old when the second
  // arrives.
  vi.setSystemTime((NOW + 10) * 1000);
  overBridge({ ...payment, id });
  expect([await app.takeHeard(), toasts]).toEqual([answers, []]);
  // The parameters are compared as well, because in the row with id 7 both requests have the same
  // id.
  expect(waiting()).toMatchObject([{ id: left, params: (isOpen ? expiring : payment).params }]);
});

test('a row leads back to the app that has just brought the wallet to the front', () => {
  setLastReturnStrategy('back');
  overBridge(payment);
  pressRows();
  expect(transfers[0]!.source).toEqual({ type: 'tonconnect', returnStrategy: 'back' });
});

test('a signed request is not offered after a restart, and one that cannot be dropped is not paid', () => {
  overBridge(payment);
  pressRows();
  const full = vi.spyOn(storagePersistence, 'set').mockImplementation(() => {
    throw new Error('Full');
  });
  // `onSigned` has to throw when the request can't be taken off the list: a payment that went on
  // would leave a row that can be paid again.
  expect(() => transfers[0]!.onSigned!(external, body)).toThrow('Full');
  full.mockRestore();
  transfers[0]!.onSigned!(external, body);
  // Stands for a restart: what was held only in the root store is lost, and what was stored is
  // read again.
  renewRootStore();
  expect(waiting()).toEqual([]);
});

test('a payment that the bridge brings again after many others is not offered again', () => {
  // The first payment has 29 others after it when it comes back, so the notes of what was served
  // must reach at least that far.
  for (let id = 1; id <= 30; id++) {
    overBridge({ ...payment, id });
    pressRows();
    confirm(transfers.at(-1)!);
  }
  overBridge({ ...payment, id: 1 });
  expect([transfers.length, waiting()]).toEqual([30, []]);
});

test('a request whose screen closes after its wallet has gone leaves nothing of that', async () => {
  overBridge(payment);
  pressRows();
  forgetConnectedApps([`${mine}`]);
  // Taken after the wallet's records are gone, so any key that the closing screen writes back
  // shows up as a difference. The refusal is still heard, as the channel holds the session itself.
  const before = storagePersistence.keys();
  transfers[0]!.callback!(false, null);
  expect(await app.takeHeard()).toEqual([error(300, 'Wallet declined request')]);
  expect(storagePersistence.keys()).toEqual(before);
});

test('what the bridge brings besides questions', async () => {
  const elsewhere = connectApp({ wallet: other });
  overBridge(payment, elsewhere);
  const lastEvents = () => [mine, other].map((one) => getLastEventId(`${one}`, 300));
  // The message came from an app of the other wallet, yet the event counts as read for the wallet
  // whose bridge brought it.
  expect(lastEvents()).toEqual(['42', undefined]);
  // A wrong id would hide all that comes later.
  vi.setSystemTime((NOW + 300) * 1000);
  // An event id is given out only while it is younger than the 300 seconds passed in.
  expect(lastEvents()).toEqual([undefined, undefined]);
  vi.setSystemTime(NOW * 1000);
  overBridge({ method: 'signData' });
  // Text that isn't JSON and a message sealed with another session's keys are passed over, like
  // the request without an id above: no answer, no toast and no row.
  for (const data of ['{', JSON.stringify({ from: app.id, message: elsewhere.seal(payment) })]) {
    handleMessage({ data }, wallet, showError);
  }
  expect([await app.takeHeard(), await elsewhere.takeHeard(), waiting()]).toEqual([[], [], []]);

  overBridge({ method: 'signMessage', id: 7 });
  // A disconnect is answered twice, by the event with the number 8 and by a result with the text
  // '8'. The payment sent after it goes unheard.
  overBridge({ method: 'disconnect', params: [], id: '8' });
  overBridge(payment);
  expect(await app.takeHeard()).toEqual([
    error(1, 'Invalid request'),
    { event: 'disconnect', id: 8, payload: {} },
    { id: '8', result: {} },
  ]);

  app = connectApp();
  removeConnectApp(`${mine}`, 'https://shop.example');
  overBridge(payment);
  expect([(await app.takeHeard())[0], toasts]).toEqual([error(100, 'Unknown app'), []]);
});

test('an app that was away when it lost its access hears so at its next request, and is then forgotten', async () => {
  // Ends the session from the wallet's side, which posts the first `disconnect` at once. It is
  // taken here so that the later answers stand alone.
  disconnectApp(`${mine}`, 'https://shop.example');
  const ended = { event: 'disconnect', id: 0, payload: {} };
  expect(await app.takeHeard()).toEqual([ended]);
  // Its site connects anew from elsewhere.
  const other = connectApp();
  byLink(payment);
  // Sent twice on purpose. The first gets the error and the event, the second gets nothing, as the
  // session has been forgotten by then.
  overBridge(payment);
  overBridge(payment);
  expect([await app.takeHeard(), waiting()]).toEqual([[error(100, 'Unknown app'), ended], []]);
  expect(toasts).toEqual(['App is not connected']);
  overBridge(payment, other);
  expect(waiting()).toHaveLength(1);
});

test('a request is heard where there is no room to note how far the bridge has been read', () => {
  // Only writes through `storage` fail here. Losing the note of the last event must not lose the
  // request that came with it.
  const full = vi.spyOn(storage, 'set').mockImplementation(() => {
    throw new Error('Full');
  });
  overBridge(payment);
  full.mockRestore();
  expect(waiting()).toHaveLength(1);
});

// Links with two faults show the order of the checks: the wrong sender is named before the time
// that has passed, and the time before the client id that fits no session. A link whose end equals
// the present moment has expired.
test.each([
  [{ to: `${stranger}`, validUntil: 0 }, 'Invalid sender address'],
  [{ to: 'nobody' }, 'Invalid request'],
  [{ validUntil: NOW, from: 'ab' }, 'Request expired'],
  [{ to: `${other}` }, 'App is not connected'],
  [{ message: 'AAAA' }, 'Invalid request'],
])('a link with %o is only a toast', async (changes, toast) => {
  byLink(payment, changes);
  expect([toasts, transfers, homes, await app.takeHeard()]).toEqual([[toast], [], [], []]);
});

test('a link for another wallet selects it, and ends at the earlier of its two times', () => {
  // The request would last 900 seconds and its link 300, so the order must end at NOW + 300. As
  // the wallet changes, the transfer arrives through the home screen instead of
  // `navigateTransfer`.
  byLink(transfer(withMembers({ valid_until: NOW + 900 })), { to: `${other}` }, connectApp({ wallet: other }));
  expect(getCurrentAddress().address).toEqual(other);
  expect(homes).toMatchObject([{ navigateTo: { request: { order: { validUntil: NOW + 300 } } } }]);
});

// Each row is a list of steps, run from left to right. Those with `restart` show that a paid
// request is known from the store, and that one opened by link but not paid can still be paid from
// its row.
test.each([
  'bridge link confirm',
  'link bridge confirm',
  'link confirm bridge',
  'link confirm restart bridge link',
  'link bridge restart row confirm link',
  'bridge row confirm restart link',
  'bridge bridge row confirm',
  'bridge row confirm restart bridge',
])('a request that comes twice is paid and answered once: %s', async (steps) => {
  const actions: Record<string, () => unknown> = {
    bridge: () => overBridge(payment),
    link: () => byLink(payment),
    row: pressRows,
    // Takes the screen out of the list, so that any second one for the same request remains and
    // fails the check at the end.
    confirm: () => confirm(transfers.pop()!),
    restart: () => {
      renewRootStore();
      // The screens end with the process, and their callbacks must not be called after it.
      transfers = [];
    },
  };
  for (const step of steps.split(' ')) actions[step]!();
  expect([waiting(), transfers]).toEqual([[], []]);
  expect(await app.takeHeard()).toEqual([{ id: '7', result: external.toBase64() }]);
});

test('an app that uses its ids again gets the same data signed again', () => {
  overBridge(signData(text));
  pressRows();
  signings[0]!.callback({ id: '7', result: 'signed' });
  // The same text under the same id comes back as a new row, whereas a payment repeated like this
  // would be passed over as served.
  overBridge(signData(text));
  expect(waiting()).toHaveLength(1);
});

test("a link's answer leaves another request of its session waiting", () => {
  // Differs from the link's request only by its id. For a link the text isn't compared, so the id
  // alone keeps this one from being dropped.
  overBridge({ ...payment, id: 6 });
  byLink(payment);
  confirm(transfers[0]!);
  expect(waiting()).toMatchObject([{ id: '6' }]);
});
