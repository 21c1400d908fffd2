/*
 * Tests the engines that let a page ask for transfers and signatures. `ask` runs one request
 * against a host whose navigation just records the screens it is told to open, and a test then
 * plays the user by calling the recorded `callback`. Until that call the answer of an opened
 * screen stays pending, so `opened` is read first. The last test checks `signMessage` by itself
 * against a verifier.
 */
import { describe, expect, it } from 'vitest';
import type { TransferCallback } from '@/navigation/params/transfer';
import { toBase64, utf8 } from '@/ton/bytes';
import { beginCell } from '@/ton/cell/Builder';
import { commentBody } from '@/ton/comment';
import { people } from '../../../../localnet/people';
import { verifySign } from '../../../../localnet/tonconnect/verify';
import { createInjectEngine, createQuillonBridgeEngine, type EngineHost } from './engines';
import { signMessage } from './signMessage';

const app = { domain: 'app.test', title: 'App', url: 'https://app.test' };
const { wallet, keys } = people.alice;
const to = wallet.address.toString({ bounceable: false });
/**
 * The form in which 'tx' hands on the page's `to`: the same wallet, written for testnet. 'send'
 * leaves the address as it came.
 */
const target = wallet.address.toString({ testOnly: true });
const note = commentBody('A note');
const tx = { network: 'testnet', to, value: '5' };
const sign = { network: 'testnet', textCell: note.toBase64(), payloadCell: note.toBase64() };
const send = (message: object, valid_until = 0) => ({
  valid_until,
  messages: [{ address: to, amount: '5', ...message }],
});
/**
 * A refusal is an 'ok' answer with its own state, not an error. `toBridgeAnswer` tells it from
 * 'sent' and gives the page code 300.
 */
const rejected = { type: 'ok', data: { state: 'rejected', result: null } };

function ask(name: string, args: unknown, isSelected = true) {
  const opened: { route: string; callback?: TransferCallback | null }[] = [];
  const open = (route: string) => (params: object) => void opened.push({ route, ...params });
  const navigation = {
    navigateTransfer: open('Transfer'),
    navigateSimpleTransfer: open('SimpleTransfer'),
    navigateSign: open('Sign'),
  };
  const host: EngineHost = { app, isTestnet: true, navigation, isWalletSelected: () => isSelected };
  const engine = name === 'send' ? createQuillonBridgeEngine(host) : createInjectEngine(host);
  return { opened, answer: engine.execute({ name, args }) };
}

describe('an engine', () => {
  // `toMatchObject` compares just the fields named here. The amount is 5n, since the page's string
  // '5' is decoded before the screen gets it.
  const order = (message: object, more?: object) => ({ app, messages: [{ amount: 5n, ...message }], ...more });

  it.each([
    ['tx', { ...tx, text: 'Hi' }, { route: 'SimpleTransfer', target, amount: 5n, comment: 'Hi', app, back: 1 }],
    [
      'tx',
      { ...tx, text: 'Hi', payload: note.toBase64(), stateInit: null },
      { route: 'Transfer', order: order({ target, payload: note, stateInit: null }), text: 'Hi', back: 1 },
    ],
    ['send', send({ payload: '' }), { order: order({ target: to, payload: null }, { validUntil: undefined }) }],
    ['send', send({ stateInit: note.toBase64() }, 77), { order: order({ stateInit: note }, { validUntil: 77 }) }],
    ['sign', sign, { route: 'Sign', app, textCell: note, payloadCell: note }],
  ])('opens a screen for "%s", whose first word is the answer (%#)', async (name, args, screen) => {
    const [accepted, declined] = [ask(name, args), ask(name, args)];
    // No await comes before this: `execute` calls the handler in the same turn, so the screen is
    // recorded by the time `ask` returns.
    expect(accepted.opened).toMatchObject([screen]);
    declined.opened[0]!.callback!(false, null);
    accepted.opened[0]!.callback!(true, note);
    accepted.opened[0]!.callback!(false, null);
    expect(await accepted.answer).toEqual({ type: 'ok', data: { state: 'sent', result: note.toBase64() } });
    expect(await declined.answer).toEqual(rejected);

    const forAnotherWallet = ask(name, args, false);
    expect([await forAnotherWallet.answer, forAnotherWallet.opened]).toEqual([rejected, []]);
  });

  // 'constructor' would be found on a plain object, but the engine's methods are in a `Map`.
  // 'Invalid arguments' comes from the codec before the handler runs, 'Invalid network' from the
  // handler itself. An amount of 2^120 is one more than the 15 bytes of a coin value can hold.
  it.each([
    ['constructor', {}, 'Unknown method'],
    ['tx', undefined, 'Invalid arguments'],
    ['tx', { ...tx, network: 'mainnet' }, 'Invalid network'],
    ['sign', { ...sign, network: 'mainnet' }, 'Invalid network'],
    ['tx', { ...tx, value: '-1' }, 'Invalid arguments'],
    ['tx', { ...tx, value: 'much' }, 'Invalid arguments'],
    ['tx', { ...tx, value: `${2n ** 120n}` }, 'Invalid arguments'],
    ['send', send({ amount: '-1' }), 'Invalid arguments'],
    ['send', send({ payload: null }), 'Invalid arguments'],
    ['send', send({ payload: 'AAAA' }), 'Invalid arguments'],
  ])('opens nothing for a bad "%s" (%#)', async (name, args, message) => {
    const { answer, opened } = ask(name, args);
    expect([await answer, opened]).toEqual([{ type: 'error', message }, []]);
  });

  it('lets no page bury the wallet under requests', async () => {
    const opened: TransferCallback[] = [];
    const open = ({ callback }: { callback?: TransferCallback | null }) => void opened.push(callback!);
    const navigation = { navigateTransfer: open, navigateSimpleTransfer: open, navigateSign: open };
    const engine = createInjectEngine({ app, isTestnet: true, navigation, isWalletSelected: () => true });
    const answers = Array.from({ length: 20 }, () => engine.execute({ name: 'sign', args: sign }));
    // The twentieth is refused while five screens wait. Nobody calls the callbacks of those five,
    // so awaiting the whole list would hang.
    expect(await answers.at(-1)).toEqual(rejected);
    expect(opened).toHaveLength(5);
  });

  it('rejects an empty list of messages at once', async () => {
    expect(await ask('send', { valid_until: 0, messages: [] }).answer).toEqual(rejected);
  });

  it('shows the whole text, also where a letter lies across two cells', () => {
    // The text takes 8 bytes: 2 for each Cyrillic letter, 1 for the space and 3 for the tick. The
    // cut after 3 splits the second letter, so bytes must be joined before decoding. The single
    // bit in `rest` and the second reference, `note`, must leave no trace in the text.
    const bytes = utf8.encode('Да ✓');
    const last = beginCell().storeStringTail(' - and all else').endCell();
    const rest = beginCell().storeBytes(bytes.subarray(3)).storeBit(1).storeRef(last).endCell();
    const textCell = beginCell().storeBytes(bytes.subarray(0, 3)).storeRef(rest).storeRef(note).endCell().toBase64();
    expect(ask('sign', { ...sign, textCell }).opened).toMatchObject([{ text: 'Да ✓ - and all else' }]);
  });
});

it("signs text and payload as the page's server expects", () => {
  const payload = commentBody('Payload');
  const result = signMessage(note, payload, keys.secretKey).toBase64();
  const given = {
    publicKey: toBase64(keys.publicKey),
    textCell: note.toBase64(),
    payloadCell: payload.toBase64(),
    result,
  };
  expect(verifySign(given)).toEqual({ ok: true });
  // With the payload in place of the text the check has to fail, which shows that the signature
  // covers the text.
  expect(verifySign({ ...given, textCell: given.payloadCell })).toMatchObject({ ok: false });
});
