import { Provider as AtomProvider } from 'jotai';
import { type ReactNode, useState } from 'react';
import Animated, { FadeIn, FadeOut } from 'react-native-reanimated';
import { AddressBookLoader } from '@/core/addressBook/AddressBookLoader';
import { ErrorBoundary } from '@/core/lifecycle/ErrorBoundary';
import { RebootContext } from '@/core/lifecycle/reboot';
import { renewRootStore, rootStore } from '@/core/stores/rootStore';
import { TransactionsUtilsProvider } from '@/screens/card/components/TransactionsUtilsProvider';
import { WebViewPreloaderProvider } from '@/screens/card/pages/components/WebViewPreloaderProvider';
import { LedgerTransportProvider } from '@/screens/ledger/components/LedgerTransportProvider';
import { AppBlurContextProvider } from '@/security/lock/AppBlur';
import { CacheProvider } from '@/sync/cache/CacheProvider';
import { PriceLoader } from '@/sync/prices/PriceLoader';
import { ModalAlertProvider } from '@/ui/feedback/ModalAlert';
import { ToastProvider } from '@/ui/feedback/Toasts';
import { ThemeProvider } from '@/ui/theme/ThemeProvider';
import { runMigrations } from './migrations';
import { Navigation } from './Navigation';
import { RootFailure } from './RootFailure';

/** Every provider may use those above it, so their order is fixed. A reboot makes all of them anew. */
export function Root({ children }: { children?: ReactNode }) {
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
        <ErrorBoundary place="app:draw" fallback={(error) => <RootFailure error={error} />}>
          <CacheProvider>
            <AtomProvider store={session.atoms}>
              <ThemeProvider>
                <ModalAlertProvider>
                  <PriceLoader>
                    <AddressBookLoader>
                      <WebViewPreloaderProvider>
                        <LedgerTransportProvider>
                          <AppBlurContextProvider>
                            <ToastProvider>
                              <TransactionsUtilsProvider>{children ?? <Navigation />}</TransactionsUtilsProvider>
                            </ToastProvider>
                          </AppBlurContextProvider>
                        </LedgerTransportProvider>
                      </WebViewPreloaderProvider>
                    </AddressBookLoader>
                  </PriceLoader>
                </ModalAlertProvider>
              </ThemeProvider>
            </AtomProvider>
          </CacheProvider>
        </ErrorBoundary>
      </RebootContext>
    </Animated.View>
  );
}
