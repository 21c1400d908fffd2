import { expect, test } from '@jest/globals';
import { StackActions } from '@react-navigation/native';
import { act, render } from '@testing-library/react-native';
import { App } from '@/app/App';
// Compiled before the app asks for anything: a machine without a cache takes longer than an answer may.
import '@/app/laterScreens';
import { clearAllErrorLogs, getErrorLogs } from '@/core/log';
import { storage } from '@/core/stores/storage';
import { typedNavigate, typedNavigateAndReplaceAll } from '@/navigation/navigate';
import { navigationRef } from '@/navigation/navigationRef';
import type { ParamsOf, RouteName } from '@/navigation/routes';
import { setNuvelaToken } from '@/sync/card/nuvelaToken';
import { routeParameters } from '../../e2e/support/routeParameters';
import { hardwareAccounts } from '../../localnet/hardware/models';
import { sampleWallets } from '../../localnet/people';
import { rememberedWallets } from '../../src/testing/rememberedWallets';
import { control, see } from './user';

/** Whoever connects a device may come from a software wallet. */
const connecting: readonly string[] = ['LedgerOnboarding', 'Ledger', 'LedgerDeviceSelection', 'LedgerSelectAccount'];
const shellOf = (route: string) => (route.includes('Ledger') && !connecting.includes(route) ? 'LedgerApp' : 'Home');
/** They lock the app, so they come last. */
const locks: readonly string[] = ['AppStartAuth', 'AppAuth'];

/** A phone with two wallets, cards and a hardware wallet, which is selected. */
async function fillPhone(): Promise<void> {
  const { v4R2, v5R1 } = sampleWallets;
  const [address, other] = [v4R2, v5R1].map(({ wallet }) => wallet.address.toString()) as [string, string];
  const { wallet, keys } = hardwareAccounts.first;
  const ledger = wallet.address.toString({ bounceable: false });
  const record = { acc: 0, address: ledger, publicKey: { type: 'Buffer', data: [...keys.publicKey] } };
  const values = {
    ...rememberedWallets([address, other], v4R2.keys.publicKey),
    ledgerWalletsKey: JSON.stringify([record]),
    app_ledger_selected: ledger,
  };
  for (const [key, value] of Object.entries(values)) storage.set(key, value);
  await control('cardUser', { address, sample: true });
  setNuvelaToken(address, (await control('cardToken', { address })).token);
}

/** The route in front and those that it is nested in. */
function inFront(): string[] {
  const state = navigationRef.getRootState();
  return [state?.routes.at(-1)?.name, navigationRef.getCurrentRoute()?.name].filter((name) => name !== undefined);
}

test('every screen is drawn without an error', async () => {
  await fillPhone();
  await render(<App />);
  await see('Ledger 1');

  const routes = Object.entries(routeParameters) as [RouteName, Record<string, ParamsOf<RouteName>[0]>][];
  routes.sort(([a], [b]) => locks.indexOf(a) - locks.indexOf(b));
  const faults: string[] = [];
  const unseen = new Set<string>();
  for (const shell of ['LedgerApp', 'Home'] as const) {
    await act(() => typedNavigateAndReplaceAll(navigationRef, shell));
    for (const [route, forms] of routes.filter(([route]) => shellOf(route) === shell)) {
      for (const [form, params] of Object.entries(forms)) {
        await act(async () => {
          typedNavigate<RouteName>(navigationRef, route, params);
          await new Promise((done) => setTimeout(done, 50));
        });
        if (!inFront().includes(route)) unseen.add(route);
        for (const { url, message } of getErrorLogs()) faults.push(`${route} ${form}: ${url} ${message}`);
        clearAllErrorLogs();
        await act(() => navigationRef.dispatch(StackActions.popToTop()));
      }
    }
  }
  expect(faults).toEqual([]);
  // A screen of an installed web app, of which there is none; a navigator; a tab of cards mode; a second lock.
  expect([...unseen]).toEqual(['App', 'Wallet-Stack', 'AIChatTab', 'AppAuth']);
});
