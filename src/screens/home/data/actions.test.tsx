/*
 * Covers the three steps of a row of buttons: which actions it gets, how each button looks and
 * which route a press opens. The first two are plain calls compared with short texts. The third
 * runs openAction on a real TypedNavigation over a fake navigator and looks at the payloads that
 * reach dispatch. The fixtures below are shared by the cases, which spread their own changes over
 * them, so a change to a fixture touches many rows.
 */
import type { NavigationAction } from '@react-navigation/native';
import { expect, test } from 'vitest';
import { sharedStoragePersistence } from '@/core/stores/storage';
import type { BaseNavigation } from '@/navigation/navigate';
import { TypedNavigation } from '@/navigation/typedNavigation';
import { nuvelaUrl } from '@/sync/card/nuvelaUrl';
import type { JettonViewModel } from '@/sync/jettons/useJetton';
import { Address } from '@/ton/address';
import { type ActionAsset, actionsOf, buttonOf, openAction, type WalletAction } from './actions';

/**
 * Three different fills give three different addresses, so a mix-up of master, jetton wallet and
 * hardware account makes a case fail.
 */
const [master, wallet, hardware] = [1, 2, 3].map((fill) => new Address(0, new Uint8Array(32).fill(fill)));
const icon = 'https://pictures.invalid/bean';
const jetton = { master, wallet, name: 'Coffee Club', symbol: 'BEAN', decimals: 2, icon } as JettonViewModel;
const asset: ActionAsset = { type: 'jetton', jetton };

/**
 * The starting point of each case: a mainnet wallet without card accounts where buying and
 * swapping are both on. A case names only what differs from it.
 */
const home = { isTestnet: false, isWallet: true, hasAccounts: false, canBuy: true, canSwap: true };

test.each([
  ['home', {}, 'buy receive swap send scan'],
  ['where nobody sells coins', { canBuy: false }, 'receive swap send scan'],
  ['on testnet', { isTestnet: true }, 'receive send scan'],
  ['with swaps switched off', { canSwap: false }, 'buy receive send scan'],
  ['a hardware wallet', { isLedger: true }, 'receive swap send scan'],
  ['with card accounts', { hasAccounts: true }, 'buy deposit swap send scan'],
  ['cards mode', { isWallet: false, hasAccounts: true }, 'buy deposit send'],
  ['cards mode without accounts', { isWallet: false }, 'buy receive send'],
  ["a jetton's screen", { asset }, 'buy receive swap send scan'],
])('buttons: %s', (_, more, expected) => {
  // The comparison covers the order as well as the set, since the row is drawn in the order of the
  // array.
  expect(actionsOf({ ...home, ...more }).map(({ type }) => type)).toEqual(expected.split(' '));
});

test('cards mode pays from a card account, and needs one to do so', () => {
  // Folds the title and the disabled flag into one text, so that 'Payments (off)' checks both at
  // once.
  const look = (type: WalletAction['type'], isWallet: boolean, ids: string[]) => {
    const { title, isDisabled } = buttonOf(type, { isWallet, accounts: ids.map((id) => ({ id })) });
    return `${title}${isDisabled ? ' (off)' : ''}`;
  };
  expect([look('send', true, []), look('receive', true, [])]).toEqual(['Send', 'Receive']);
  expect([look('send', false, []), look('receive', false, [])]).toEqual(['Payments (off)', 'Receive (off)']);
  expect([look('send', false, ['7']), look('receive', false, ['7'])]).toEqual(['Payments', 'Receive']);
  // Neither type counts as a card action in buttonOf, so both stay enabled in cards mode even with
  // no accounts.
  expect([look('deposit', false, []), look('sendSolana', false, [])]).toEqual(['Deposit', 'Send']);
});

// Else the card service's screens would first ask for a lock.
sharedStoragePersistence.set('lockAppWithAuthState', true);

/**
 * What a plain send passes on: every field is present and null. Outside home the expected params
 * also name the chain, as in `onTon`.
 */
const nothing = { amount: null, target: null, stateInit: null, comment: null, callback: null, asset: null };
const onTon = { ...nothing, blockchain: 'ton' };
const payment = { type: 'path', path: '/transfer/7', query: {} };
/**
 * The same account as `ledger` holds, written with bounceable off. The hardware rows thus show
 * that openAction rewrites the address and doesn't pass it on as it came.
 */
const ofHardware = hardware!.toString({ bounceable: false });
/**
 * The name here is the jetton's symbol, not 'Coffee Club', because receive() fills content.name
 * from the symbol.
 */
const bean = { address: master!.toString(), content: { icon, name: 'BEAN' } };
const ledger = { isLedger: true, ledgerAddress: hardware!.toString() };
/**
 * Two accounts, while `payment` points at /transfer/7: this proves that the first one pays.
 */
const cards = { isWallet: false, accounts: [{ id: '7' }, { id: '8' }] };

/** Of a row on the jetton's screen. */
const ofJetton = (type: string) => actionsOf({ ...home, asset }).find((action) => action.type === type)!;

// A row without params checks the route alone. The row with an undefined route is cards mode with
// no account, where nothing may be dispatched. The swap row that expects SelectExchange holds only
// where isIos is false.
test.each<[action: WalletAction, around: object, route: string | undefined, params?: object]>([
  [{ type: 'buy' }, {}, 'Buy'],
  [{ type: 'swap' }, {}, 'SelectExchange'],
  [{ type: 'swap' }, ledger, 'Swap'],
  [{ type: 'receive' }, {}, 'ReceiveAssets', { title: 'Receive' }],
  [{ type: 'deposit' }, {}, 'ReceiveAssets', { title: 'Deposit' }],
  [{ type: 'receive' }, ledger, 'LedgerReceiveAssets', { title: 'Receive' }],
  [{ type: 'receive', asset: { type: 'ton' } }, {}, 'Receive', { type: 'ton' }],
  [{ type: 'receive', asset: { type: 'ton' } }, ledger, 'LedgerReceive', { addr: ofHardware, type: 'ton' }],
  [ofJetton('receive'), {}, 'Receive', { asset: bean, type: 'ton' }],
  [ofJetton('receive'), ledger, 'LedgerReceive', { addr: ofHardware, asset: bean, type: 'ton' }],
  [{ type: 'receive', asset: { type: 'solana', addr: 'So1' } }, {}, 'SolanaReceive', { addr: 'So1' }],
  [{ type: 'send' }, { fromHomeScreen: true }, 'SimpleTransfer', nothing],
  [{ type: 'send' }, {}, 'SimpleTransfer', onTon],
  [{ type: 'send' }, ledger, 'LedgerSimpleTransfer', onTon],
  [ofJetton('send'), {}, 'SimpleTransfer', { ...onTon, asset: { type: 'jetton', master, wallet } }],
  [{ type: 'sendSolana', token: 'So2' }, {}, 'SimpleTransfer', { token: 'So2', blockchain: 'solana' }],
  [{ type: 'send' }, { ...cards, isCardAppReady: true }, 'Nuvela', payment],
  [{ type: 'send' }, { ...cards, ...ledger, isCardAppReady: true }, 'LedgerNuvela', payment],
  [{ type: 'send' }, cards, 'NuvelaLanding', { endpoint: nuvelaUrl(false), onEnrollType: payment }],
  [{ type: 'send' }, { ...cards, ...ledger }, 'LedgerNuvelaLanding', { onEnrollType: payment }],
  [{ type: 'send' }, { isWallet: false }, undefined],
])('%o with %o opens %s', (action, around, route, params = {}) => {
  const sent: NavigationAction[] = [];
  // The fake navigator knows just the expected route, has no parent to pass an action to, and
  // records each dispatched action in `sent`.
  const base = {
    dispatch: (move: NavigationAction) => sent.push(move),
    getState: () => ({ type: 'stack', routeNames: [route] }),
    getParent: () => undefined,
  };
  const alone = { isTestnet: false, isWallet: true, accounts: [], isCardAppReady: false, onScanned() {} };
  openAction(action, new TypedNavigation(base as unknown as BaseNavigation), { ...alone, ...around });
  // The array must match in length, so a second navigation would fail too. objectContaining lets
  // additional params through, so a row doesn't prove that a param is absent.
  expect(sent.map(({ payload }) => payload)).toEqual(
    route ? [expect.objectContaining({ name: route, params: expect.objectContaining(params) })] : [],
  );
});
