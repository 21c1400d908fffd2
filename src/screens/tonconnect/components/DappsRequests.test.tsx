/*
 * Files four requests from two sites, draws the block, and compares the domains on the screen
 * before and after the press that shows the rest.
 */
import { QueryClientProvider } from '@tanstack/react-query';
import { fireEvent, render, screen } from '@testing-library/react';
import { Provider } from 'jotai';
import { expect, test, vi } from 'vitest';
import { rootStore } from '@/core/stores/rootStore';
import { queryClient } from '@/sync/cache/queryClient';
import { connectApp, freshDevice, mine } from '@/testing/connectRig';
import { ToastProvider } from '@/ui/feedback/Toasts';
import { fileRequest } from '../data/pendingRequests';
import { DappsRequests } from './DappsRequests';

vi.mock('react-native-safe-area-context', () => ({ useSafeAreaInsets: () => ({ top: 0, bottom: 0 }) }));
// An empty object will do for the navigation, since the test opens no request.
vi.mock('@/navigation/typedNavigation', () => ({ useTypedNavigation: () => ({}) }));
vi.mock('@/navigation/tabBar', () => ({ useTabBarOverlap: () => 0 }));

test("an app that keeps asking hides no other's request", async () => {
  await freshDevice();
  // The order is the order of arrival: the bank asks first and is then followed by three requests
  // from the other site.
  const sites = ['https://bank.example', ...Array(3).fill('https://thief.example')];
  for (const url of sites) {
    const params: [string] = ['{}'];
    // All four requests have the same id, so `from` is what tells their rows apart.
    fileRequest(`${mine}`, { method: 'sendTransaction', params, id: '1', from: connectApp({ url }).id });
  }
  render(
    <QueryClientProvider client={queryClient}>
      <Provider store={rootStore()}>
        <ToastProvider>
          <DappsRequests />
        </ToastProvider>
      </Provider>
    </QueryClientProvider>,
  );
  // A function, because the screen must be read again after the press.
  const domains = () => screen.getAllByText(/\.example$/).map(({ textContent }) => textContent);
  const newest = Array(3).fill('thief.example');
  expect(domains()).toEqual(newest);
  fireEvent.click(screen.getByText('Show more (1)'));
  // The older request appears above the three that were already there, not below them.
  expect(domains()).toEqual(['bank.example', ...newest]);
});
