/*
 * Lays a spinner and a note over its parent on an opaque background for as long as the page isn't
 * loaded.
 */
import { StyleSheet } from 'react-native';
import Animated, { FadeOut } from 'react-native-reanimated';
import { Spinner } from '@/ui/components/Spinner';
import { LoadingNote } from '@/ui/feedback/WaitNote';
import { useTheme } from '@/ui/theme/ThemeProvider';

/** Covers a page until it has loaded. Touches go through. */
export function WebViewLoader({ loaded, size = 'small' }: { loaded: boolean; size?: 'small' | 'large' }) {
  const theme = useTheme();
  // Leaving the tree is what starts the fade. The theme is read above this return because hooks
  // have to run in the same order on each render.
  if (loaded) return null;
  return (
    <Animated.View exiting={FadeOut} style={[styles.cover, { backgroundColor: theme.backgroundPrimary }]}>
      <Spinner size={size} color={theme.accent} />
      <LoadingNote />
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  cover: {
    ...StyleSheet.absoluteFill,
    alignItems: 'center',
    justifyContent: 'center',
    gap: 16,
    padding: 16,
    pointerEvents: 'none',
  },
});
