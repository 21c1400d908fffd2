import { NavigationContainer } from '@react-navigation/native';
import { useIsRestoring } from '@tanstack/react-query';
import { memo, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { typedNavigate, typedNavigateAndReplaceAll } from '@/navigation/navigate';
import { navigationRef } from '@/navigation/navigationRef';
import { type ScreenActions, ScreenActionsContext } from '@/ui/screenActions';
import { useNavigationTheme } from '@/ui/theme/ThemeProvider';
import { MainStack } from './MainStack';
import { Splash } from './Splash';
import { Watchers } from './startup/Watchers';

const screenActions: ScreenActions = {
  openAlert: (params) => typedNavigate(navigationRef, 'Alert', params),
  openHome: () => typedNavigateAndReplaceAll(navigationRef, 'Home'),
};

// Parameters hold callbacks and cells: they stay in memory, out of the browser's addresses.
const noLinking = { enabled: false, prefixes: [] };

/** Everything that the user sees. */
export const Navigation = memo(function Navigation() {
  const theme = useNavigationTheme();
  const [isReady, setIsReady] = useState(false);
  const isRestoring = useIsRestoring();
  return (
    <View style={[styles.fill, { backgroundColor: theme.colors.background }]}>
      <ScreenActionsContext value={screenActions}>
        <NavigationContainer ref={navigationRef} theme={theme} linking={noLinking} onReady={() => setIsReady(true)}>
          <MainStack />
        </NavigationContainer>
      </ScreenActionsContext>
      <Watchers />
      <Splash hide={isReady && !isRestoring} />
    </View>
  );
});

const styles = StyleSheet.create({ fill: { flex: 1 } });
