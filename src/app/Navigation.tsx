import { useIsRestoring } from '@tanstack/react-query';
import { hideAsync } from 'expo-splash-screen';
import { useEffect } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';

/** The navigator's place. */
export function Navigation() {
  const theme = useTheme();
  const isRestoring = useIsRestoring();
  useEffect(() => {
    if (!isRestoring) hideAsync();
  }, [isRestoring]);

  return (
    <View style={[styles.screen, { backgroundColor: theme.backgroundPrimary }]}>
      <Text style={[Typography.semiBold32_38, { color: theme.textPrimary }]}>Quillon</Text>
      <Text style={[Typography.regular17_24, { color: theme.textSecondary }]}>Your TON wallet</Text>
    </View>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1, alignItems: 'center', justifyContent: 'center', gap: 8 },
});
