/*
 * Checks how a member's stakes are put together from the pools' own answers and the service's
 * list. All answers are written straight into the query cache under the keys that the hook reads,
 * and the hook is rendered again after each change.
 */
import { QueryClientProvider } from '@tanstack/react-query';
import { cleanup, renderHook } from '@testing-library/react';
import type { ReactNode } from 'react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { queries } from '@/sync/cache/queries';
import { queryClient } from '@/sync/cache/queryClient';
import { knownNominatorPools } from '@/sync/parties/knownPools';
import { memberQueries } from '@/sync/staking/nominatorPool';
import { Address } from '@/ton/address';
import { useStakingActive } from './positions';

const member = new Address(0, new Uint8Array(32).fill(1));
const mainnet = { isTestnet: false };
/**
 * The hook pairs answers with known pools by position, so `keys[0]` has to belong to `first`.
 */
const [first = '', second = ''] = knownNominatorPools(false).keys();
const keys = memberQueries(member, mainnet).map(({ queryKey }) => queryKey);
const nothing = { balance: 0n, pendingDeposit: 0n, pendingWithdraw: 0n, withdraw: 0n };

const wrapper = ({ children }: { children: ReactNode }) => (
  <QueryClientProvider client={queryClient}>{children}</QueryClientProvider>
);
/**
 * Takes the result of a fresh mount, so what it returns comes from the cache as it is at that
 * moment.
 */
const read = () => renderHook(() => useStakingActive(member), { wrapper }).result.current;

// Requests never settle, so no read can replace or add to the answers that the test sets.
beforeEach(() => vi.stubGlobal('fetch', () => new Promise(() => {})));
afterEach(() => {
  cleanup();
  queryClient.clear();
  vi.unstubAllGlobals();
});

test('the service speaks only for pools that have not answered themselves', () => {
  const deposited = { ...nothing, pool: first, pendingDeposit: 60n };
  const old = { ...nothing, pool: second, balance: 7n };
  queryClient.setQueryData(keys[0]!, deposited);
  expect(read()).toEqual({ positions: undefined, isSure: false });
  // The service knows nothing yet of the deposit of 60 in `first`, but that pool's own answer
  // wins. `second` hasn't answered, so its 7 comes from the service.
  queryClient.setQueryData(queries.stakingAccountInfo(`${member}`), [{ ...deposited, pendingDeposit: 0n }, old]);
  expect(read()).toEqual({ positions: [deposited, old], isSure: false });
  // Null is an answer too: the pool doesn't know the member. It overrules the service's 7, and
  // with no answer left undefined the result is sure.
  for (const key of keys.slice(1)) queryClient.setQueryData(key, null);
  expect(read()).toEqual({ positions: [deposited], isSure: true });
});
