/*
 * Renders `useStakingPoolParams` against a stubbed `fetch` and checks how it tells "no terms" from
 * "not known". An exit code from the method gives null, while a failed request or an unreadable
 * answer leaves undefined.
 */
import { QueryClientProvider } from '@tanstack/react-query';
import { cleanup, renderHook, waitFor } from '@testing-library/react';
import type { ReactNode } from 'react';
import { afterEach, expect, test, vi } from 'vitest';
import { aBlock } from '@/testing/fakeHttp';
import { Address } from '@/ton/address';
import { serializeStack } from '@/ton/tlb/stack';
import { setLastBlock } from '../blocks/lastBlock';
import { queryClient } from '../cache/queryClient';
import { useStakingPoolParams } from './nominatorPool';

// The client would repeat a failing read for two seconds.
vi.mock('../chain/repeatReads', () => ({ repeatReads: (ask: unknown) => ask }));

const pool = new Address(0, new Uint8Array(32).fill(1));
const wrapper = ({ children }: { children: ReactNode }) => (
  <QueryClientProvider client={queryClient}>{children}</QueryClientProvider>
);

afterEach(() => {
  cleanup();
  // The client is shared and each case uses the same pool, so a query left behind would bring its
  // old failure into the next case.
  queryClient.clear();
  vi.unstubAllGlobals();
});

const ran = (exitCode: number, resultRaw: string | null = null) =>
  Response.json({ exitCode, resultRaw, block: aBlock, shardBlock: aBlock });
/**
 * A stack with a single number, too short for the pool's terms: the method succeeds with exit code
 * 0, but reading its result fails.
 */
const one = serializeStack([{ type: 'int', value: 1n }]).toBase64();

test.each<[string, () => Response, null | undefined]>([
  ['the pool has no such method', () => ran(11), null],
  ['there is no contract', () => ran(-256), null],
  ['a page to sign in answers', () => new Response('<html>Welcome to our Wi-Fi</html>'), undefined],
  ['the server is out of order', () => new Response('', { status: 503 }), undefined],
  ['the answer breaks off', () => ran(0, one), undefined],
  ['there is no connection', () => Response.error(), undefined],
])('a pool names no terms only if its method says so: %s', async (_name, answer, terms) => {
  vi.stubGlobal('fetch', async () => answer());
  setLastBlock({ isTestnet: false }, 7);
  const { result } = renderHook(() => useStakingPoolParams(pool), { wrapper });
  // A read that fails is repeated for two seconds.
  await waitFor(
    () => {
      // The hook also gives undefined before any answer has come. Without waiting for a first
      // failure, the cases that expect undefined would pass at once and prove nothing.
      expect(queryClient.getQueryCache().getAll()[0]!.state.fetchFailureCount).toBeGreaterThan(0);
      expect(result.current).toBe(terms);
    },
    { timeout: 10_000 },
  );
});
