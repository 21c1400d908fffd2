/*
 * Runs the migrations, then draws the provider tree on a store that it holds in its own state. A
 * reboot swaps that store and raises a count; the count is part of the key of the animated view,
 * so React drops the old tree with its state and mounts a new one. The outer view has no such key
 * and stays through the change.
 */
import { Provider as AtomProvider, useAtomValue } from 'jotai';
import { type ReactNode, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, { FadeOut } from 'react-native-reanimated';
import { ErrorBoundary } from '@/core/lifecycle/ErrorBoundary';
import { RebootContext } from '@/core/lifecycle/reboot';
import { renewRootStore, rootStore } from '@/core/stores/rootStore';
import { KeysProvider } from '@/navigation/fragment';
import { useColorScheme } from '@/platform/colorScheme';
import { TransactionsUtilsProvider } from '@/screens/card/components/TransactionsUtilsProvider';
import { WebViewPreloaderProvider } from '@/screens/card/pages/components/WebViewPreloaderProvider';
import { LedgerTransportProvider } from '@/screens/ledger/components/LedgerTransportProvider';
import { AuthWalletKeysContextProvider } from '@/security/keys/KeysAuthProvider';
import { AppBlurContextProvider } from '@/security/lock/AppBlur';
import { CacheProvider } from '@/sync/cache/CacheProvider';
import { AddressBookLoader } from '@/sync/parties/AddressBookLoader';
import { PriceLoader } from '@/sync/prices/PriceLoader';
import { ModalAlertProvider } from '@/ui/feedback/ModalAlert';
import { ToastProvider } from '@/ui/feedback/Toasts';
import { baseTheme, darkTheme } from '@/ui/theme/palettes';
import { ThemeProvider } from '@/ui/theme/ThemeProvider';
import { resolveThemeStyle, themeStyleState } from '@/ui/theme/themeStyle';
import { runMigrations } from './migrations';
import { Navigation } from './Navigation';
import { RootFailure } from './RootFailure';

/** In a browser `entering` only hides a view until it begins, and what enters inside would show alone. */
const fadesIn = { animationName: { from: { opacity: 0 } }, animationDuration: 250 };
/** Only once the new tree is there. */
const fadesOut = FadeOut.delay(250).duration(250);

/** Every provider may use those above it, so their order is fixed. A reboot makes all of them anew. */
export function Root({ children }: { children?: ReactNode }) {
  // The initializer runs on the first render of `Root` alone: a reboot replaces the session
  // through `setSession`, and so doesn't migrate again. Being the first hook, it also comes before
  // the theme is read below.
  const [session, setSession] = useState(() => {
    // Once, and before anything below reads what a migration changes.
    runMigrations();
    // Taken after the migrations, since whatever reads from this store must find their results.
    return { count: 0, atoms: rootStore() };
  });
  // Both halves of the session change in one update. With a new store but the old count, the
  // mounted screens would keep their local state from before; with a new count but the old store,
  // the new tree would read the old atoms. The first reboot turns `session-0` into `session-1`:
  // the new tree fades in from 0 to 250 ms, and the old one fades out above or below it from 250
  // to 500 ms.
  const reboot = () => {
    const atoms = renewRootStore();
    setSession(({ count }) => ({ count: count + 1, atoms }));
  };

  // `AtomProvider` stands further down, so the store has to be named here. Without it the hook
  // would read another store, and would miss the one that a reboot brings.
  const style = useAtomValue(themeStyleState, { store: session.atoms });
  const theme = resolveThemeStyle(style, useColorScheme()) === 'dark' ? darkTheme : baseTheme;

  // `RebootContext` stands outside the error boundary, so the failure screen can still reach
  // `reboot`. The boundary in turn stands outside the other providers, and catches what they throw
  // while drawing.
  return (
    // Seen while one tree fades out and the next one in.
    <View style={[styles.fill, { backgroundColor: theme.backgroundPrimary }]}>
      <Animated.View key={`session-${session.count}`} style={[styles.fill, fadesIn]} exiting={fadesOut}>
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
                                <TransactionsUtilsProvider>
                                  <KeysProvider value={AuthWalletKeysContextProvider}>
                                    {children ?? <Navigation />}
                                  </KeysProvider>
                                </TransactionsUtilsProvider>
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
    </View>
  );
}

/**
 * Both layers need `flex: 1`, or the views would shrink to their content.
 */
const styles = StyleSheet.create({ fill: { flex: 1 } });
