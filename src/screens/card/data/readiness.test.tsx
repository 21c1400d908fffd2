/*
 * Checks in one table how token, connection and status together decide between web app and
 * landing. Each case starts from a fresh device, stores its token, connection and status, and only
 * then reads the hook and the link check, which share the same stores and query cache.
 */
import { QueryClientProvider } from '@tanstack/react-query';
import { cleanup, renderHook } from '@testing-library/react';
import { Provider } from 'jotai';
import type { ReactNode } from 'react';
import { afterEach, expect, test, vi } from 'vitest';
import { rootStore } from '@/core/stores/rootStore';
import { queries } from '@/sync/cache/queries';
import { queryClient } from '@/sync/cache/queryClient';
import { setNuvelaToken } from '@/sync/card/nuvelaToken';
import { nuvelaUrl } from '@/sync/card/nuvelaUrl';
import { removeInjectedConnection } from '@/sync/tonconnect/connectedApps';
import { connectApp, freshDevice, mine, other } from '@/testing/connectRig';
import { getNeedsEnrollment, useReadiness } from './readiness';

const address = `${mine}`;
const url = nuvelaUrl(false);

const wrapper = ({ children }: { children: ReactNode }) => (
  <QueryClientProvider client={queryClient}>
    <Provider store={rootStore()}>{children}</Provider>
  </QueryClientProvider>
);

// The query cache outlives a test, so a status left in it would leak into the next case.
afterEach(() => {
  cleanup();
  queryClient.clear();
});

/**
 * The near misses guard the matching of addresses: a trailing slash is accepted, but a longer path
 * or an address short of its last character isn't, so comparing beginnings would fail here.
 */
const connections = {
  'the site': () => connectApp({ url }),
  'the site with a slash': () => connectApp({ url: `${url}/` }),
  'a page of the site': () => connectApp({ url: `${url}/accounts` }),
  'a shorter port': () => connectApp({ url: url.slice(0, -1) }),
  'another wallet': () => connectApp({ url, wallet: other }),
  'the bridge alone': () => {
    // Connects first and then removes the injected connection, so what is left must not count as
    // ready.
    connectApp({ url });
    removeInjectedConnection(address, url);
  },
};

// The last column lists what is ready. With an unknown status, rows and links drop out but actions
// and tabs stay; `no-ref` takes away the tabs alone; a missing token, the links alone.
test.each<[hasToken: boolean, keyof typeof connections, state: string | undefined, ready: string]>([
  [true, 'the site', 'ok', 'links rows actions tabs'],
  [true, 'the site with a slash', 'need-kyc', 'links rows actions tabs'],
  [true, 'the site', 'no-ref', 'links rows actions'],
  [true, 'the site', undefined, 'actions tabs'],
  [true, 'the site', 'need-enrollment', ''],
  [false, 'the site', 'ok', 'rows actions tabs'],
  [true, 'a page of the site', 'ok', ''],
  [true, 'a shorter port', 'ok', ''],
  [true, 'another wallet', 'ok', ''],
  [true, 'the bridge alone', 'ok', ''],
])('token %s, a connection of %s and the status %s are ready for "%s"', async (hasToken, connection, state, ready) => {
  await freshDevice();
  // Keeps the status as the case set it, or unknown, since no request ever answers.
  vi.stubGlobal('fetch', () => new Promise(() => {}));
  if (hasToken) setNuvelaToken(address, 'token');
  connections[connection]();
  if (state) queryClient.setQueryData(queries.nuvela(address).status, { state });

  const { forRows, forActions, forTabs } = renderHook(() => useReadiness(mine), { wrapper }).result.current;
  // Turned round, as `getNeedsEnrollment` is true when the link is not ready.
  const found = { links: !getNeedsEnrollment(address, false), rows: forRows, actions: forActions, tabs: forTabs };
  expect(
    Object.entries(found)
      .flatMap(([name, isReady]) => (isReady ? name : []))
      .join(' '),
  ).toBe(ready);
});
