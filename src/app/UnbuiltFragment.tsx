/*
 * Draws a full-screen placeholder with a header and two centred lines of text. It takes no
 * parameters, so it can stand under a route of any name.
 */
import { StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { fragment } from '@/navigation/fragment';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { ScreenHeader } from '@/ui/components/ScreenHeader';
import { useCanGoBack } from '@/ui/components/useCanGoBack';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';

/** Stands in for a screen that is still to come. */
export const UnbuiltFragment = fragment(Unbuilt);

/**
 * `fragment` takes this above its declaration, which works because function declarations are
 * hoisted; a `const` in its place would throw on import.
 */
function Unbuilt() {
  const theme = useTheme();
  const insets = useSafeAreaInsets();
  const { goBack } = useTypedNavigation();
  // As the first screen of a stack it has nowhere to go back to, and the header then gets no
  // handler.
  const canGoBack = useCanGoBack();
  return (
    <View style={[styles.fill, { paddingTop: insets.top, backgroundColor: theme.backgroundPrimary }]}>
      <ScreenHeader onBackPressed={canGoBack ? goBack : undefined} style={styles.header} />
      <View style={styles.middle}>
        <Text style={[Typography.semiBold32_38, { color: theme.textPrimary }]}>Quillon</Text>
        <Text style={[Typography.regular17_24, { color: theme.textSecondary }]}>Coming soon</Text>
      </View>
    </View>
  );
}

/**
 * The bottom padding of 56 lifts the centred text by half of that, 28.
 */
const styles = StyleSheet.create({
  fill: { flex: 1 },
  header: { paddingHorizontal: 16 },
  middle: { flex: 1, alignItems: 'center', justifyContent: 'center', gap: 8, paddingBottom: 56 },
});
