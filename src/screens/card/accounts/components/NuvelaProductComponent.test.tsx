/*
 * Renders the product component over the app's own query cache, filled by hand, and follows one
 * mounted tree while the sign-in status goes from unknown to `need-enrollment` to `ok`. The invite
 * and both empty account lists are seeded before the render, so the status is the one thing that
 * changes between the checks.
 */
import { QueryClientProvider } from '@tanstack/react-query';
import { act, render, screen } from '@testing-library/react';
import { Provider } from 'jotai';
import type { ReactNode } from 'react';
import { expect, test, vi } from 'vitest';
import { rootStore } from '@/core/stores/rootStore';
import { queries } from '@/sync/cache/queries';
import { queryClient } from '@/sync/cache/queryClient';
import { freshDevice, mine } from '@/testing/connectRig';
import { NuvelaProductComponent } from './NuvelaProductComponent';

vi.mock('@/navigation/typedNavigation', () => ({ useTypedNavigation: () => ({}) }));
// Its folding would go on after the test.
vi.mock('@/ui/sections/CollapsibleCards', () => ({
  CollapsibleCards: ({ action }: { action: ReactNode }) => action,
}));

test('only who is known not to be signed in reads that there are no accounts for them', async () => {
  await freshDevice();
  // Requests never settle, so no answer or error can replace the seeded cache entries.
  vi.stubGlobal('fetch', () => new Promise(() => {}));
  const keys = queries.nuvela(`${mine}`);
  queryClient.setQueryData(keys.invite, { allowed: false });
  queryClient.setQueryData(keys.cards('public'), { accounts: [], type: 'public' });
  queryClient.setQueryData(keys.cards('private'), { accounts: [], type: 'private' });
  render(
    <QueryClientProvider client={queryClient}>
      <Provider store={rootStore()}>
        <NuvelaProductComponent owner={mine} isLedger={false} />
      </Provider>
    </QueryClientProvider>,
  );
  // The order is fixed: first the note, then the button. `[true, false]` means the note alone.
  const shown = () => [screen.queryByText(/aren't available/), screen.queryByText('Add new account')].map(Boolean);
  expect(shown()).toEqual([false, false]);
  for (const [state, texts] of [
    ['need-enrollment', [true, false]],
    ['ok', [false, true]],
  ] as const) {
    act(() => void queryClient.setQueryData(keys.status, { state }));
    // The state stands on both sides so that a failure names the step it happened in.
    await vi.waitFor(() => expect([state, shown()]).toEqual([state, texts]));
  }
});
