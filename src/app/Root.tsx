import { PersistQueryClientProvider } from '@tanstack/react-query-persist-client';
import { Provider as AtomProvider } from 'jotai';
import { type ReactNode, useState } from 'react';
import Animated, { FadeIn, FadeOut } from 'react-native-reanimated';
import { CACHE_BUSTER, clientPersister } from '@/core/clientPersister';
import { RebootContext } from '@/core/reboot';
import { renewRootStore, rootStore } from '@/core/rootStore';
import { AppBlurContextProvider } from '@/security/AppBlur';
import { queryClient } from '@/sync/queryClient';
import { ModalAlertProvider } from '@/ui/feedback/ModalAlert';
import { ToastProvider } from '@/ui/feedback/Toasts';
import { ThemeProvider } from '@/ui/theme/ThemeProvider';
import { runMigrations } from './migrations';
import { Navigation } from './Navigation';
import {
  AddressBookLoader,
  LedgerTransportProvider,
  PriceLoader,
  TransactionsUtilsProvider,
  WebViewPreloaderProvider,
} from './passThroughs';

const persistOptions = { persister: clientPersister, buster: CACHE_BUSTER, maxAge: Number.POSITIVE_INFINITY };

/** Every provider may use those above it, so their order is fixed. A reboot makes all of them anew. */
export function Root({ children = <Navigation /> }: { children?: ReactNode }) {
  const [session, setSession] = useState(() => {
    // Once, and before anything below reads what a migration changes.
    runMigrations();
    return { count: 0, atoms: rootStore() };
  });
  const reboot = () => {
    const atoms = renewRootStore();
    setSession(({ count }) => ({ count: count + 1, atoms }));
  };

  return (
    <Animated.View key={`session-${session.count}`} style={{ flex: 1 }} entering={FadeIn} exiting={FadeOut}>
      <RebootContext value={reboot}>
        <PersistQueryClientProvider client={queryClient} persistOptions={persistOptions}>
          <AtomProvider store={session.atoms}>
            <ThemeProvider>
              <ModalAlertProvider>
                <PriceLoader>
                  <AddressBookLoader>
                    <WebViewPreloaderProvider>
                      <LedgerTransportProvider>
                        <AppBlurContextProvider>
                          <ToastProvider>
                            <TransactionsUtilsProvider>{children}</TransactionsUtilsProvider>
                          </ToastProvider>
                        </AppBlurContextProvider>
                      </LedgerTransportProvider>
                    </WebViewPreloaderProvider>
                  </AddressBookLoader>
                </PriceLoader>
              </ModalAlertProvider>
            </ThemeProvider>
          </AtomProvider>
        </PersistQueryClientProvider>
      </RebootContext>
    </Animated.View>
  );
}
