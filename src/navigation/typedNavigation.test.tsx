/*
 * Checks which actions the navigation operations send, using a small object that records them
 * instead of a real navigator. A table covers operations that need nothing but arguments; the
 * tests after it cover copied params, routes of other stacks and the gate before card-service
 * screens. The gate depends on the stored account, the hardware address, the query cache and the
 * app lock, so its test changes these step by step and repeats the same two requests.
 */
import type { NavigationAction } from '@react-navigation/native';
import { afterEach, expect, test, vi } from 'vitest';
import { ledgerAddressAtom } from '@/core/appState/ledgerAddressAtom';
import { rootStore } from '@/core/stores/rootStore';
import { sharedStoragePersistence, storage } from '@/core/stores/storage';
import { queries } from '@/sync/cache/queries';
import { queryClient } from '@/sync/cache/queryClient';
import { Address } from '@/ton/address';
import { toBase64 } from '@/ton/bytes';
import type { BaseNavigation } from './navigate';
import { nestedIn } from './routes';
import { TypedNavigation } from './typedNavigation';

// The gate reads all three, so an account, lock or product list left behind would change what the
// next test opens. The test that sets the hardware address puts it back to null itself.
afterEach(() => {
  storage.clearAll();
  sharedStoragePersistence.clearAll();
  queryClient.clear();
});

/** A screen whose stack holds `routeNames`, among others. */
function screen(routeNames: readonly string[], parent?: BaseNavigation) {
  // The caller gets this very array, so an action sent later, such as from a callback, shows up in
  // it too.
  const actions: NavigationAction[] = [];
  const base = {
    dispatch: (action: NavigationAction) => actions.push(action),
    // Routes outside this list count as another stack's, and navigate then sends a path if the
    // route lies deeper.
    getState: () => ({ type: 'stack', routeNames }),
    getParent: () => parent,
    goBack: vi.fn(),
  };
  return { actions, base, navigation: new TypedNavigation(base as unknown as BaseNavigation) };
}

/**
 * The names of the operations that pick the route themselves. Keys that don't begin with navigate
 * become never, and so do navigate, whose Rest is empty, and navigateAndReplaceAll, as both take
 * the route as an argument. With navigateAndReplaceHome, Rest is AndReplaceHome and the name
 * stays.
 */
type Operation = {
  [Name in keyof TypedNavigation]: Name extends `navigate${infer Rest}`
    ? Rest extends '' | 'AndReplaceAll'
      ? never
      : Name
    : never;
}[keyof TypedNavigation];

const params = { some: 'thing' };
const ledger = { ledger: true };
const replace = { replace: true };
const [OPEN, NEW, REPLACE, RESET] = ['NAVIGATE', 'PUSH', 'REPLACE', 'RESET'];

// A row without a type expects NAVIGATE. Rows with PUSH but no option, such as navigateTransfer,
// show that plain navigate opens a new screen for certain routes. Where an operation passes no
// params an empty object is expected, but a reset sends undefined.
test.each<[Operation, unknown[], route: string, sent: object | undefined, type?: string]>([
  ['navigateTransfer', [params], 'Transfer', params, NEW],
  ['navigateStakingPool', [params], 'Staking', params],
  ['navigateStakingPool', [params, { ...ledger, ...replace }], 'LedgerStaking', params, REPLACE],
  ['navigateStakingTransfer', [params, replace], 'StakingTransfer', params, REPLACE],
  ['navigateStakingTransfer', [params, ledger], 'LedgerStakingTransfer', params],
  ['navigateLiquidStakingTransfer', [params, replace], 'LiquidStakingTransfer', params, REPLACE],
  ['navigateLiquidStakingTransfer', [params, ledger], 'LedgerLiquidStakingTransfer', params],
  ['navigateLiquidWithdrawAction', [], 'LiquidWithdrawAction', {}],
  ['navigateLiquidWithdrawAction', [true], 'LedgerLiquidStakingTransfer', { action: 'withdraw' }],
  ['navigateSimpleTransfer', [params], 'SimpleTransfer', { ...params, blockchain: 'ton' }],
  ['navigateSimpleTransfer', [{ blockchain: 'ton' }, { fromHomeScreen: true }], 'SimpleTransfer', {}],
  [
    'navigateSimpleTransfer',
    [
      { ...params, blockchain: 'solana' },
      { ...ledger, ...replace, fromHomeScreen: true },
    ],
    'LedgerSimpleTransfer',
    { ...params, blockchain: 'ton' },
    REPLACE,
  ],
  ['navigateSign', [params], 'Sign', params, NEW],
  ['navigateReview', [params], 'Review', params],
  ['navigateLedgerSignTransfer', [params], 'LedgerSignTransfer', params, NEW],
  ['navigateStakingCalculator', [params], 'StakingCalculator', params],
  ['navigateStakingCalculator', [params, true], 'LedgerStakingCalculator', params],
  ['navigateLiquidUSDeStakingCalculator', [], 'LiquidUSDeStakingCalculator', {}],
  ['navigateLiquidUSDeStakingCalculator', [true], 'LedgerLiquidUSDeStakingCalculator', {}],
  ['navigateLiquidUSDeStakingTransfer', [params, replace], 'LiquidUSDeStakingTransfer', params, REPLACE],
  ['navigateLiquidUSDeStakingTransfer', [params, ledger], 'LedgerLiquidUSDeStakingTransfer', params],
  ['navigateLiquidUSDeStakingUnstake', [], 'LiquidUSDeStakingUnstake', {}],
  ['navigateLiquidUSDeStakingUnstake', [true], 'LedgerLiquidUSDeStakingTransfer', { action: 'unstake' }],
  ['navigateStakingPools', [], 'StakingPools', {}],
  ['navigateStakingPools', [true], 'LedgerStakingPools', {}],
  ['navigateLedgerApp', [], 'LedgerApp', undefined, RESET],
  ['navigateConnectAuth', [params], 'TonConnectAuthenticate', params, NEW],
  ['navigateTonConnectSign', [params], 'TonConnectSign', params, NEW],
  ['navigateScanner', [params], 'Scanner', params],
  ['navigateScreenCapture', [], 'ScreenCapture', {}],
  ['navigateAlert', [params], 'Alert', params, NEW],
  ['navigateAlert', [params, true], 'Alert', params, REPLACE],
  ['navigateDAppWebView', [params], 'DAppWebView', params],
  ['navigateDAppWebView', [{ lockNativeBack: true }], 'DAppWebViewLocked', { lockNativeBack: true }],
  [
    'navigateDAppWebView',
    [{ lockNativeBack: true, fullScreen: true }],
    'DAppWebViewFull',
    { lockNativeBack: true, fullScreen: true },
  ],
  ['navigateDAppWebViewModal', [params], 'DAppWebViewModal', params],
  ['navigateAndReplaceHome', [params], 'Home', params, RESET],
  ['navigateProductsList', [params], 'ProductsList', params],
  ['navigateProductsList', [{ isLedger: true }], 'LedgerProductsList', { isLedger: true }],
  ['navigatePendingTx', [params], 'PendingTransaction', params],
  ['navigatePendingTx', [{ isLedger: true }], 'LedgerPendingTransaction', { isLedger: true }],
  ['navigateMandatoryAuthSetup', [params], 'MandatoryAuthSetup', params],
  ['navigateJettonWallet', [params], 'JettonWallet', params],
  ['navigateJettonWallet', [{ isLedger: true }], 'LedgerJettonWallet', { isLedger: true }],
  ['navigateTonWallet', [params], 'TonWallet', params],
  ['navigateTonWallet', [params, true], 'LedgerTonWallet', params],
  ['navigateTonTransaction', [params], 'Transaction', { transaction: params }],
  ['navigateTonTransaction', [params, true], 'LedgerTransaction', { transaction: params }],
  ['navigateJettonTransaction', [params], 'JettonTransaction', params],
  ['navigateReceive', [{ type: 'other', ...params }], 'Receive', { ...params, type: 'ton' }],
  ['navigateReceive', [undefined, true], 'LedgerReceive', { type: 'ton' }],
  ['navigateReceiveAssets', [params], 'ReceiveAssets', params],
  ['navigateReceiveAssets', [params, true], 'LedgerReceiveAssets', params],
  ['navigateSwap', [], 'Swap', {}],
  ['navigateAssets', [params], 'Assets', params],
  ['navigateContactAssets', [params], 'ContactAssets', params],
  ['navigateReceiveAssetsJettons', [params], 'ReceiveAssetsJettons', params],
  ['navigateChangellyList', [params], 'ChangellyList', params],
  ['navigateChangellyCalculation', [params], 'ChangellyCalculation', params],
  ['navigateChangellyOrder', [params], 'ChangellyOrder', params],
  ['navigateAddressBook', [params], 'AddressBook', params],
  ['navigateExchanges', [params], 'Exchanges', params],
  ['navigateLedgerDeviceSelection', [], 'LedgerDeviceSelection', {}],
  ['navigateLedgerDeviceSelection', [params, replace], 'LedgerDeviceSelection', params, REPLACE],
  ['navigateLedgerSelectAccount', [params], 'LedgerSelectAccount', params],
  ['navigateSolanaWallet', [params], 'SolanaWallet', params],
  ['navigateSolanaSimpleTransfer', [params], 'SimpleTransfer', { ...params, blockchain: 'solana' }],
  ['navigateSolanaSimpleTransfer', [params, replace], 'SimpleTransfer', { ...params, blockchain: 'solana' }, REPLACE],
  ['navigateSolanaTransfer', [params], 'SolanaTransfer', params, NEW],
  ['navigateSolanaTokenWallet', [params], 'SolanaTokenWallet', params],
  ['navigateSolanaReceive', [params], 'SolanaReceive', params],
  ['navigateSolanaTransaction', [params], 'SolanaTransaction', params],
  ['navigatePendingSolanaTransaction', [params], 'SolanaPendingTransaction', params],
])('%s %j opens "%s"', async (operation, args, route, sent, type = OPEN) => {
  const { actions, navigation } = screen([route]);
  // Taken off its object on purpose: an operation that relied on its receiver would fail here. The
  // cast is needed because the rows hold arguments of many shapes.
  const free = navigation[operation] as (...args: unknown[]) => unknown;
  // navigateScanner sends its action only after the permission request has settled; awaiting the
  // others changes nothing.
  await free(...args);
  const payload =
    type === RESET ? { index: 0, routes: [{ name: route, params: sent }] } : { name: route, params: sent };
  // The array must match in length, so a second action fails the row. Action and payload may have
  // further fields, but the params must be equal.
  expect(actions).toEqual([expect.objectContaining({ type, payload: expect.objectContaining(payload) })]);
});

// The params must be copied before they are sent: the record changes to other afterwards, and the
// action still has to hold EQ. Otherwise a caller's edit would reach into an open screen.
test('later changes of a record stay with whoever made it', () => {
  const { actions, navigation } = screen(['Contact']);
  const record = { address: 'EQ' };
  navigation.navigate('Contact', record);
  record.address = 'other';
  expect(actions[0]?.payload).toMatchObject({ params: { address: 'EQ' } });
});

// The wallet stack is a child of the root stack. Each is asked for a route that only the other one
// holds: downwards that takes a path, upwards the bare name.
test('a route of another stack opens by its full path, also in place of a screen', () => {
  const root = screen(['Home', 'Security']);
  const wallet = screen(['Wallet', 'StakingPools'], root.base as unknown as BaseNavigation);
  // Each level of params names the next navigator inward. With initial false React Navigation puts
  // the first screen of a nested navigator under the one asked for, so that back has somewhere to
  // go.
  const path = {
    name: 'Home',
    pop: true,
    params: { screen: 'Wallet-Stack', initial: false, params: { screen: 'StakingPools', initial: false, params: {} } },
  };
  expect(nestedIn.StakingPools).toEqual(['Home', 'Wallet-Stack']);
  root.navigation.navigate('StakingPools');
  root.navigation.replace('StakingPools');
  for (const { type, payload } of root.actions) expect([type, payload]).toMatchObject([OPEN, path]);

  wallet.navigation.navigate('StakingPools');
  // Replacing the wallet screen by it would take home itself off the root stack.
  wallet.navigation.replace('Security');
  expect(wallet.actions.map(({ type, payload }) => [type, payload])).toMatchObject([
    [OPEN, { name: 'StakingPools' }],
    [OPEN, { name: 'Security' }],
  ]);

  // The root has no parent, so its dismiss does nothing; the wallet's calls goBack on the root.
  // One call in total proves both.
  root.navigation.dismiss();
  wallet.navigation.dismiss();
  expect(root.base.goBack).toHaveBeenCalledOnce();
});

test('card-service screens wait for the app lock when there is something to protect', () => {
  const address = new Address(0, new Uint8Array(32)).toString({ testOnly: true });
  const byte = toBase64(Uint8Array.of(1));
  const account = { address, publicKey: toBase64(new Uint8Array(32)), secretKeyEnc: byte, utilityKey: byte };
  storage.set('app_state', JSON.stringify({ version: 2, selected: 0, addresses: [account] }));

  const landing = { endpoint: 'https://card.invalid', onEnrollType: { type: 'create' } as const, isLedger: true };
  // Every call starts with a new recorder and sends two requests: a card screen of the stored
  // account that replaces, and a landing screen of the hardware wallet.
  const open = () => {
    const { actions, navigation } = screen(['Nuvela', 'LedgerNuvelaLanding', 'MandatoryAuthSetup']);
    navigation.navigateNuvela({ type: 'accounts' }, true, false, true);
    navigation.navigateNuvelaLanding(landing, true);
    return actions;
  };
  const direct = [
    { type: REPLACE, payload: { name: 'Nuvela', params: { type: 'accounts' } } },
    { type: OPEN, payload: { name: 'LedgerNuvelaLanding', params: { endpoint: landing.endpoint } } },
  ];
  expect(open()).toMatchObject(direct);

  // Each kind of route asks for the products of its own account.
  const hardware = new Address(0, new Uint8Array(32).fill(1)).toString({ testOnly: true });
  rootStore().set(ledgerAddressAtom, hardware);
  // One prepaid card is enough, even with no accounts. It belongs to the stored account, so only
  // the first request is diverted.
  queryClient.setQueryData(queries.nuvela(address).cards('public'), { accounts: [], prepaidCards: [{}] });
  expect(open()).toMatchObject([{ payload: { name: 'MandatoryAuthSetup' } }, direct[1]]);
  queryClient.setQueryData(queries.nuvela(hardware).cards('public'), { accounts: [{}] });
  const gated = open();
  expect(gated.map(({ payload }) => payload)).toMatchObject([
    { name: 'MandatoryAuthSetup' },
    { name: 'MandatoryAuthSetup' },
  ]);
  // The setup screen gets the held-back request as a callback in its params.
  const callbacks = gated.map(
    ({ payload }) => (payload as { params: { callback(on: boolean): void } }).params.callback,
  );
  // False drops the request, so the count stays at 2. True then carries both out in order, as the
  // third and fourth entries of the same array.
  for (const callback of callbacks) callback(false);
  expect(gated).toHaveLength(2);
  for (const callback of callbacks) callback(true);
  expect(gated.slice(2)).toMatchObject(direct);

  // A valid token means that the private list counts.
  queryClient.setQueryData(queries.nuvela(address).status, { state: 'ok', token: 't' });
  rootStore().set(ledgerAddressAtom, null);
  // The public list with the card no longer counts and the private one isn't there yet, so the
  // first request goes through; the second has no hardware address to look up.
  expect(open()).toMatchObject(direct);
  queryClient.setQueryData(queries.nuvela(address).cards('private'), { accounts: [{}], prepaidCards: [] });
  // The private list would hold the first request back again, so only the lock can explain that it
  // goes through.
  sharedStoragePersistence.set('lockAppWithAuthState', true);
  expect(open()).toMatchObject(direct);
});
