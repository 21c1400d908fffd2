/*
 * Draws the outer shell at once and holds `Root` back until `loading` resolves, so nothing in
 * `Root` runs before that. The background stands outside `Root`, where no theme is provided yet,
 * and so takes its colour from `startsDark`.
 */
import { type ReactNode, useEffect, useState } from 'react';
import { GestureHandlerRootView } from 'react-native-gesture-handler';
import { initialWindowMetrics, SafeAreaProvider } from 'react-native-safe-area-context';
import { WebViewCacheSweeper } from '@/platform/WebViewCache';
import { Root } from './Root';
import { loading, startsDark } from './setUp';

/** The whole app. Test pages give children, which then stand in the navigator's place. */
export function App({ children }: { children?: ReactNode }) {
  const [isLoaded, setLoaded] = useState(false);
  useEffect(() => {
    // Nothing is drawn over the background until this fires.
    loading.then(() => setLoaded(true));
  }, []);

  return (
    <SafeAreaProvider initialMetrics={initialWindowMetrics}>
      <GestureHandlerRootView style={{ flex: 1, backgroundColor: startsDark ? '#1C1C1E' : 'white' }}>
        {isLoaded && <Root>{children}</Root>}
        <WebViewCacheSweeper />
      </GestureHandlerRootView>
    </SafeAreaProvider>
  );
}
