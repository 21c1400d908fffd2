/*
 * Mounts the address book's hook inside the providers that the app needs and looks at what a
 * screen would get from it. The query client, the storage and the error log are the real shared
 * ones, and the first test replaces the network with a request that never ends. So what that test
 * reads back is what the app knows by itself, before any answer. The other tests give the readers
 * text that can't be parsed, and use the hook with no provider above it.
 */
import { QueryClientProvider } from '@tanstack/react-query';
import { cleanup, renderHook, waitFor } from '@testing-library/react';
import { Provider } from 'jotai';
import type { ReactNode } from 'react';
import { afterEach, expect, test, vi } from 'vitest';
import { setAppState } from '@/core/appState/appState';
import { clearAllErrorLogs, getErrorLogs } from '@/core/log';
import { storage } from '@/core/stores/storage';
import { Address } from '@/ton/address';
import { WalletVersions } from '@/ton/wallets/versions';
import { queryClient } from '../cache/queryClient';
import { AddressBookLoader, useAddressBookContext } from './AddressBookLoader';

// The cache, the storage and the log live in their modules and would carry over from test to test;
// components go first, so none watches while its cache is emptied. The loader's set of texts
// already logged is not reset here. A text whose logging is tested must therefore not reach
// asContact in an earlier test.
afterEach(() => {
  cleanup();
  queryClient.clear();
  storage.clearAll();
  clearAllErrorLogs();
  vi.unstubAllGlobals();
});

const [own, other] = [1, 2].map((fill) => new Address(0, new Uint8Array(32).fill(fill))) as [Address, Address];

const surroundings = ({ children }: { children: ReactNode }) => (
  <Provider>
    <QueryClientProvider client={queryClient}>
      <AddressBookLoader>{children}</AddressBookLoader>
    </QueryClientProvider>
  </Provider>
);

test('a change shows before the service has it', async () => {
  const [key, addressString] = [new Uint8Array(64), own.toString()];
  const account = { address: own, addressString, publicKey: own.hash, secretKeyEnc: key, utilityKey: key };
  setAppState({ addresses: [{ ...account, version: WalletVersions.v4R2 }], selected: 0 }, false);
  vi.stubGlobal('fetch', () => new Promise(() => {}));

  const { result } = renderHook(useAddressBookContext, { wrapper: surroundings });
  // It is empty because nobody has answered, which screens must not call "No contacts yet".
  expect(result.current.isRead).toBe(false);
  // Neither promise is awaited, since they end only when the service has the change, and here it
  // never answers. The contact goes in under the non-bounceable form and is asked for by the raw
  // one, so both must lead to the same key.
  result.current.setContact(other.toString({ bounceable: false }), { name: 'Anna' });
  result.current.addToDenyList(other);
  // asContact reads the state of the render that made it, so each attempt has to take
  // result.current anew.
  await waitFor(() => expect(result.current.asContact(other.toRawString())).toEqual({ name: 'Anna' }));
  expect(result.current.isDenyAddress(other.toRawString())).toBe(true);
  // The address is parsed inside the edit, yet the error has to come out through the promise and
  // not as a throw at the call.
  await expect(result.current.setContact('nobody', { name: 'Nobody' })).rejects.toThrow('Invalid address');
});

test('text that is no address belongs to nobody, and is logged once', () => {
  const { result, rerender } = renderHook(
    () => {
      // Asking while rendering is what rows do, so an error here would take down the whole tree.
      const { asContact, isDenyAddress } = useAddressBookContext();
      return [asContact(''), asContact('nobody'), isDenyAddress(undefined), isDenyAddress('nobody')];
    },
    { wrapper: surroundings },
  );
  // The second render asks for 'nobody' again. Without the loader's memory of unreadable texts the
  // log would have two entries; isDenyAddress adds none, as it drops the error.
  rerender();
  expect(result.current).toEqual([null, null, false, false]);
  expect(getErrorLogs().map(({ url }) => url)).toEqual(['AddressBookContext:asContact']);
});

test('there is no address book outside its provider', () => {
  expect(() => renderHook(useAddressBookContext)).toThrow(
    'useAddressBookContext must be used within a AddressBookLoader',
  );
});
