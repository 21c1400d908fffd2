import { NavigationContainer } from '@react-navigation/native';
import { useIsRestoring } from '@tanstack/react-query';
import { memo, useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { navigationRef } from '@/navigation/navigationRef';
import { useNavigationTheme } from '@/ui/theme/ThemeProvider';
import { loadLaterScreens } from './laterScreen';
import { MainStack } from './MainStack';
import { ScreenActionsProvider } from './ScreenActionsProvider';
import { Splash } from './Splash';
import { Watchers } from './startup/Watchers';

// Parameters hold callbacks and cells: they stay in memory, out of the browser's addresses.
const noLinking = { enabled: false, prefixes: [] };

/** Everything that the user sees. */
export const Navigation = memo(function Navigation() {
  const theme = useNavigationTheme();
  const [isReady, setIsReady] = useState(false);
  const isRestoring = useIsRestoring();
  const isShown = isReady && !isRestoring;
  useEffect(() => {
    // After a failure, the screen that needs them asks again.
    if (isShown) loadLaterScreens().catch(() => {});
  }, [isShown]);
  return (
    <View style={[styles.fill, { backgroundColor: theme.colors.background }]}>
      <ScreenActionsProvider>
        <NavigationContainer ref={navigationRef} theme={theme} linking={noLinking} onReady={() => setIsReady(true)}>
          <MainStack />
        </NavigationContainer>
      </ScreenActionsProvider>
      <Watchers />
      <Splash hide={isShown} />
    </View>
  );
});

const styles = StyleSheet.create({ fill: { flex: 1 } });
