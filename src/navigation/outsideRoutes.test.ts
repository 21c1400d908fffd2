/*
 * Gives `openOutsideRoute` route names with parameters of many shapes, and checks both its answer
 * and the calls of `navigate`. The needs are filled in first, because their defaults connect no
 * app and open no card page.
 */
import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import { openOutsideRoute, setOutsideRouteNeeds } from './outsideRoutes';

const url = 'https://app.test';
beforeAll(() =>
  setOutsideRouteNeeds({
    isConnectedApp: (asked) => asked === url,
    openCardRoute: ({ navigate }, target) => navigate('Nuvela', target),
  }),
);
// Back to the defaults, as the needs are module state.
afterAll(() => setOutsideRouteNeeds({ isConnectedApp: () => false, openCardRoute: () => {} }));

// Null in the last column means refused. The schemas strip unknown keys, so `title` and `ledger`
// don't arrive, and a missing `query` becomes {}. Null parameters are read as {}, which ConnectApp
// refuses for want of a `url`.
it.each<[name: string, params: unknown, opened: unknown[] | null]>([
  ['Currency', undefined, ['Currency']],
  ['Receive', { addr: "somebody else's" }, ['Receive']],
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
  const navigate = vi.fn();
  expect(openOutsideRoute({ navigate } as never, name, params)).toBe(opened !== null);
  expect(navigate.mock.calls).toEqual(opened ? [opened] : []);
});
