/*
 * Checks which balance counts for the payer when the chain has moved on since the transfer was
 * loaded: the account goes into the query cache, and the hook reads it from there.
 */
import { QueryClientProvider } from '@tanstack/react-query';
import { renderHook } from '@testing-library/react';
import type { ReactNode } from 'react';
import { expect, test } from 'vitest';
import { queries } from '@/sync/cache/queries';
import { queryClient } from '@/sync/cache/queryClient';
import { Address } from '@/ton/address';
import type { LoadedTransfer } from './loadedTransfer';
import { usePayerBalance } from './useLoadedTransfer';

const address = new Address(0, new Uint8Array(32).fill(1));
const wrapper = ({ children }: { children: ReactNode }) => (
  <QueryClientProvider client={queryClient}>{children}</QueryClientProvider>
);

// The transfer was loaded with 5n. A live 9n counts for a fixed amount, but an order for
// everything stays at 5n; a fall to 3n counts even then.
test.each([
  ['what has come since', 'is there for a payment', false, '9', 9n],
  ['what has come since', "doesn't go with the whole balance", true, '9', 5n],
  ['what has left since', 'is missing from the whole balance', true, '3', 3n],
])('%s %s', (_, _end, amountAll, coins, balance) => {
  // Block 2 is later than the transfer's block 1; otherwise the hook would ignore this entry.
  queryClient.setQueryData(queries.account(`${address}`).lite, { account: { balance: { coins } }, block: 2 });
  const transfer = { account: { address }, state: { balance: 5n, block: 1 }, messages: [{ amountAll }] };
  const { result } = renderHook(() => usePayerBalance(transfer as unknown as LoadedTransfer), { wrapper });
  expect(result.current).toBe(balance);
});
