/*
 * Checks which account the hook names as the main one, given the user's choice and the public list
 * of accounts. Each row seeds the shared cache with a list, renders the hook and makes the choice
 * through its setter. Cache and choice outlive a render, so both are reset after each test.
 */
import { QueryClientProvider } from '@tanstack/react-query';
import { act, cleanup, renderHook } from '@testing-library/react';
import { Provider } from 'jotai';
import type { ReactNode } from 'react';
import { afterEach, expect, test, vi } from 'vitest';
import { rootStore } from '@/core/stores/rootStore';
import { freshDevice, mine } from '@/testing/connectRig';
import { queries } from '../cache/queries';
import { queryClient } from '../cache/queryClient';
import { favoriteNuvelaAccountsAtom, useFavoriteNuvelaAccount } from './favoriteNuvelaAccount';

const wrapper = ({ children }: { children: ReactNode }) => (
  <QueryClientProvider client={queryClient}>
    <Provider store={rootStore()}>{children}</Provider>
  </QueryClientProvider>
);

afterEach(() => {
  cleanup();
  queryClient.clear();
  rootStore().set(favoriteNuvelaAccountsAtom, null);
});

const usual = { network: 'ton-mainnet', contract: 'ton.card.v8', state: 'ACTIVE', cryptoCurrency: { ticker: 'TON' } };
/**
 * What each unfit account has different from the usual one. A name that isn't here, like "first"
 * or "last", stands for an account that fits.
 */
const unfit: Record<string, object> = {
  testnet: { network: 'ton-testnet' },
  closed: { state: 'CLOSED' },
  'closed by hand': { state: 'MANUALLY_CLOSED' },
  old: { contract: 'ton.card.v5' },
  'not made yet': { address: null },
  trust: { type: 'vesting' },
  novel: { type: 'novel' },
  nameless: { cryptoCurrency: undefined },
};

// Without a choice the last fitting account wins, and a choice that is gone or unfit counts as
// none. A list of null means that no answer has come yet, so even a chosen account isn't named.
test.each<[chosen: string | null, listed: string[] | null, main: string | undefined]>([
  [null, ['first', 'last'], 'last'],
  ['first', ['first', 'last'], 'first'],
  ['gone', ['first', 'last'], 'last'],
  ['gone', [], undefined],
  ['first', null, undefined],
  [null, ['first', 'testnet', 'closed', 'closed by hand', 'old', 'not made yet', 'trust', 'novel'], 'first'],
  ['testnet', ['testnet', 'last'], 'last'],
  ['closed', ['closed'], undefined],
  ['trust', ['trust', 'last'], 'last'],
  ['novel', ['novel', 'last'], 'last'],
  [null, ['last', 'nameless'], 'last'],
])('with the choice %s and the list %j the main account is %s', async (chosen, listed, main) => {
  await freshDevice();
  // A request that never ends keeps the hook on the seeded list, or on none.
  vi.stubGlobal('fetch', () => new Promise(() => {}));
  // The differences are spread last so that they win: "not made yet" loses even the address it got
  // from its name.
  const accounts = listed?.map((address) => ({ address, ...usual, ...unfit[address] }));
  if (accounts) queryClient.setQueryData(queries.nuvela(`${mine}`).cards('public'), { accounts });

  const { result } = renderHook(() => useFavoriteNuvelaAccount(mine), { wrapper });
  if (chosen) act(() => result.current[1](chosen));
  expect(result.current[0]).toBe(main);
});
