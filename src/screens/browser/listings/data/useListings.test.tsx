/*
 * Runs the two listing hooks against a stubbed `fetch` and the app's own query client. Platform
 * and invite are mocked through one shared object that the tests change before they render. The
 * cache is emptied after each test, but not between two calls within one.
 */
import { QueryClientProvider } from '@tanstack/react-query';
import { renderHook, waitFor } from '@testing-library/react';
import type { ReactNode } from 'react';
import { afterEach, expect, test, vi } from 'vitest';
import { queryClient } from '@/sync/cache/queryClient';
import { panesOf } from '../../data/panes';
import { useBrowserListings, useNuvelaBrowserListings } from './useListings';

/**
 * `vi.mock` is lifted above the imports, so what its factories use has to be lifted as well.
 */
const given = vi.hoisted(() => ({ isIos: false, invite: undefined as { allowed: boolean } | undefined }));
vi.mock('@/platform/os', () => ({
  isWeb: true,
  // A getter is read at each use, so the hooks see a change that a test makes after they were
  // imported.
  get isIos() {
    return given.isIos;
  },
}));
vi.mock('@/sync/card/useIsNuvelaInvited', () => ({ useIsNuvelaInvited: () => given.invite }));

afterEach(() => {
  queryClient.clear();
  vi.unstubAllGlobals();
});

const wrapper = ({ children }: { children: ReactNode }) => (
  <QueryClientProvider client={queryClient}>{children}</QueryClientProvider>
);

const valid = { product_url: 'https://a.test', enabled: true, start_date: 0, expiration_date: 9e15 };
/**
 * The empty list names no region: the maker's hook drops listing 2, and the card service's hook,
 * which ignores regions, keeps it.
 */
const banners = [
  { ...valid, id: 1 },
  { ...valid, id: 2, regions_to_include: '[]' },
];

/** What a hook gives once its list has come. */
async function afterAnswer<Result>(useList: () => Result) {
  vi.stubGlobal('fetch', async () => Response.json({ banners }));
  const hook = renderHook(useList, { wrapper });
  // No fetch is running either when the answer is in or when the query is disabled or still fresh,
  // so this ends in each case.
  await waitFor(() => expect(queryClient.isFetching()).toBe(0));
  hook.rerender();
  hook.unmount();
  return hook.result.current;
}

test('an iPhone has no listings, even cached ones, and begins with the extensions', async () => {
  expect(await afterAnswer(useBrowserListings)).toMatchObject([{ id: 1 }]);
  // The first call has left its list in the cache under the same key. Disabling the query alone
  // would still give that list.
  given.isIos = true;
  const listings = await afterAnswer(useBrowserListings);
  expect(panesOf(listings.length > 0)).toEqual(['extensions', 'connections']);
});

test.each([
  [undefined, []],
  [{ allowed: false }, []],
  [{ allowed: true }, [1, 2]],
])("the card service's listings, in any region, for the invite %o", async (invite, ids) => {
  given.invite = invite;
  expect((await afterAnswer(useNuvelaBrowserListings)).map(({ id }) => id)).toEqual(ids);
});
