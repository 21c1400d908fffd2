import { StatusBar } from 'expo-status-bar';
import type { ReactNode } from 'react';
import { GestureHandlerRootView } from 'react-native-gesture-handler';
import { initialWindowMetrics, SafeAreaProvider } from 'react-native-safe-area-context';
import { Root } from './Root';
import { startsDark } from './setUp';

/** The whole app. Test pages give children, which then stand in the navigator's place. */
export function App({ children }: { children?: ReactNode }) {
  return (
    <>
      <StatusBar style={startsDark ? 'light' : 'dark'} />
      <SafeAreaProvider initialMetrics={initialWindowMetrics}>
        <GestureHandlerRootView style={{ flex: 1, backgroundColor: startsDark ? '#1C1C1E' : 'white' }}>
          <Root>{children}</Root>
        </GestureHandlerRootView>
      </SafeAreaProvider>
    </>
  );
}
