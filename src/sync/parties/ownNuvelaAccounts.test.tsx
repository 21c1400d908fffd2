/*
 * Checks the hook that gathers card accounts by writing lists straight into the shared query cache
 * and waiting for the hook to follow. The hook's module reads the cache and subscribes to it when
 * it is loaded, so the tests import it late, the first one after a list is already there. Clearing
 * the cache after each test reaches that module too, as removals are among the events it listens
 * to.
 */
import { renderHook, waitFor } from '@testing-library/react';
import { afterEach, expect, test } from 'vitest';
import { madeUpCardAccount } from '@/testing/madeUpCardAccount';
import { Address } from '@/ton/address';
import { queries } from '../cache/queries';
import { forgetAnswersNaming, queryClient } from '../cache/queryClient';

const address = (byte: number) => new Address(0, new Uint8Array(32).fill(byte));
const account = (address: string, network = 'ton-mainnet') => madeUpCardAccount({ address, network });

afterEach(() => queryClient.clear());

test("the accounts of all the app's wallets are its own once their lists are known, and no longer than the wallet", async () => {
  // Only the first account is expected to come through, under its bounceable form.
  queryClient.setQueryData(queries.nuvela('one').cards('private'), {
    accounts: [account(address(1).toString({ bounceable: false })), madeUpCardAccount(), { address: null }],
  });
  // The first screen that asks is loaded late.
  const { useOwnNuvelaAccounts } = await import('./ownNuvelaAccounts');
  const { result } = renderHook(useOwnNuvelaAccounts);
  const expectAccounts = (...addresses: unknown[]) =>
    waitFor(() => expect([...result.current.keys()]).toEqual(addresses.map(String)));
  await expectAccounts(address(1));
  // The testnet account does not count on mainnet. The Solana address is its own key.
  queryClient.setQueryData(queries.nuvela('other').cards('public'), {
    accounts: [account(`${address(2)}`), account(`${address(3)}`, 'ton-testnet'), account('SolanaAccount', 'solana')],
  });
  await expectAccounts(address(1), address(2), 'SolanaAccount');
  // Drops the lists of the wallet `other`, and with them both address 2 and the Solana account.
  forgetAnswersNaming(['other']);
  await expectAccounts(address(1));
});

test('of the two lists of a wallet the newer one counts, in whatever order a start brings them back', async () => {
  const { useOwnNuvelaAccounts } = await import('./ownNuvelaAccounts');
  const { result } = renderHook(useOwnNuvelaAccounts);
  const cards = queries.nuvela('one').cards;
  const listed = (state: string) => ({ accounts: [madeUpCardAccount({ address: `${address(1)}`, state })] });
  // The private list is written first but is the newer one, 2 against 1. Sorted by time it comes
  // last and overwrites the other's entry for the same address; in order of writing, `ACTIVE`
  // would win.
  queryClient.setQueryData(cards('private'), listed('CLOSED'), { updatedAt: 2 });
  queryClient.setQueryData(cards('public'), listed('ACTIVE'), { updatedAt: 1 });
  await waitFor(() => expect(result.current.get(`${address(1)}`)?.state).toBe('CLOSED'));
});
