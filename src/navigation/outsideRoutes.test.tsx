/*
 * Checks which outside route names open a screen, and with what parameters, on a real
 * `TypedNavigation` whose `navigate` is a mock. That way the receive routes are followed through
 * their own methods down to the final move. The last test repeats them with a hardware wallet
 * selected.
 */
import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import { ledgerAddressAtom } from '@/core/appState/ledgerAddressAtom';
import { rootStore } from '@/core/stores/rootStore';
import { openOutsideRoute, setOutsideRouteNeeds } from './outsideRoutes';
import { TypedNavigation } from './typedNavigation';

const url = 'https://app.test';
beforeAll(() =>
  setOutsideRouteNeeds({
    isConnectedApp: (asked) => asked === url,
    // Passes the target straight on, so the Nuvela rows show exactly what the schema let through.
    openCardRoute: ({ navigate }, target) => navigate('Nuvela', target),
  }),
);
afterAll(() => setOutsideRouteNeeds({ isConnectedApp: () => false, openCardRoute: () => {} }));

/** Opens a route, and gives the moves that this made. */
function movesTo(name: string, params: unknown): unknown[][] {
  const navigate = vi.fn();
  // The mock is put on the instance itself and hides the class's `navigate`, so moves that reach
  // it are recorded and no navigator is needed.
  const navigation = Object.assign(new TypedNavigation({} as never), { navigate });
  // The answer has to be true exactly when something moved, for refused routes too.
  expect(openOutsideRoute(navigation, name, params)).toBe(navigate.mock.calls.length > 0);
  return navigate.mock.calls;
}

// `constructor` and `__proto__` find nothing because the routes are held in a Map, where inherited
// object keys don't count. The foreign `addr` is stripped by the empty schema, and `type: 'ton'`
// comes from the receive method.
it.each<[name: string, params: unknown, opened: unknown[] | null]>([
  ['Currency', undefined, ['Currency']],
  ['Receive', { addr: "somebody else's" }, ['Receive', { type: 'ton' }]],
  ['ConnectApp', { url, title: 'Bank' }, ['ConnectApp', { url }]],
  ['ConnectApp', { url: 'https://other.test' }, null],
  ['ConnectApp', { url: [url] }, null],
  ['ConnectApp', null, null],
  ['Contacts', 'text', null],
  ['SelectNuvelaMainAccount', undefined, ['SelectNuvelaMainAccount']],
  ['Nuvela', { type: 'card', id: 'c1', ledger: true }, ['Nuvela', { type: 'card', id: 'c1' }]],
  ['Nuvela', { type: 'path', path: '/help' }, ['Nuvela', { type: 'path', path: '/help', query: {} }]],
  ['Nuvela', { type: 'card' }, null],
  ['LedgerNuvela', { type: 'accounts' }, null],
  ['NuvelaLanding', { endpoint: url, onEnrollType: { type: 'create' } }, null],
  ['Exchanges', { type: 'wallet', address: "somebody else's", ticker: 'TON' }, null],
  ...['constructor', '__proto__', 'Transfer', 'SimpleTransfer', 'WalletBackup', 'Logout', 'DeveloperTools'].map(
    (name): [string, unknown, null] => [name, {}, null],
  ),
])('%s with %j', (name, params, opened) => {
  expect(movesTo(name, params)).toEqual(opened ? [opened] : []);
});

it('shows the address of the hardware wallet while that is in use', () => {
  // Takes effect although the routes were built on import, because each entry asks for the
  // selected Ledger only when it opens. The store is shared, so the address is set back to null at
  // the end.
  rootStore().set(ledgerAddressAtom, 'EQ');
  expect(movesTo('Receive', undefined)).toEqual([['LedgerReceive', { type: 'ton' }]]);
  expect(movesTo('ReceiveAssets', undefined)).toEqual([['LedgerReceiveAssets', { title: 'Receive' }]]);
  rootStore().set(ledgerAddressAtom, null);
});
