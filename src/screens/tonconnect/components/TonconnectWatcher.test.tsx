/*
 * Connects 103 sessions, mounts the watcher, and checks both which of them the stream's address
 * lists and what the ones left out are told.
 */
import { render } from '@testing-library/react';
import { Provider } from 'jotai';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { expect, test, vi } from 'vitest';
import { rootStore } from '@/core/stores/rootStore';
import { connectApp, freshDevice } from '@/testing/connectRig';
import { ToastProvider } from '@/ui/feedback/Toasts';
import { TonconnectWatcher } from './TonconnectWatcher';

const insets = { top: 0, right: 0, bottom: 0, left: 0 };

test('a wallet with more sessions than a bridge reads in one address is heard all the same', async () => {
  // Holds the ids from the latest request, as each new one overwrites it.
  let heard: string[] = [];
  await freshDevice((url) => {
    heard = new URL(url).searchParams.get('client_id')!.split(',');
    // A body that sends nothing and never ends, like a bridge with no news.
    return new Response(new ReadableStream());
  });
  const sessions = Array.from({ length: 103 }, () => connectApp());
  // `splice` also removes the three from `sessions`, so the 100 that stay there are the ones
  // expected in the address, in the same order.
  const oldest = sessions.splice(0, 3);
  render(
    <SafeAreaProvider initialMetrics={{ frame: { x: 0, y: 0, width: 390, height: 844 }, insets }}>
      <Provider store={rootStore()}>
        <ToastProvider>
          <TonconnectWatcher />
        </ToastProvider>
      </Provider>
    </SafeAreaProvider>,
  );
  await vi.waitFor(() => expect(heard).toEqual(sessions.map(({ session }) => session.sessionKeyPair.publicKey)));
  for (const session of oldest) {
    await vi.waitFor(async () =>
      expect(await session.takeHeard()).toEqual([{ event: 'disconnect', id: 0, payload: {} }]),
    );
  }
});
