import type { ReactNode } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { isIos } from '@/platform/os';
import { ScreenHeader } from '@/ui/components/ScreenHeader';
import { useTheme } from '@/ui/theme/ThemeProvider';

interface StakingSheetProps {
  /** On an iPhone. That of its content when absent. */
  height?: number;
  /** In place of the close button. */
  hasBackButton?: boolean;
  children: ReactNode;
}

/** On an iPhone a card at the bottom, closed by a tap above it. Elsewhere a whole page with a close button. */
export function StakingSheet({ height, hasBackButton, children }: StakingSheetProps) {
  const theme = useTheme();
  const { top, bottom } = useSafeAreaInsets();
  const { goBack } = useTypedNavigation();
  return (
    <View style={[styles.screen, { paddingTop: top }, !isIos && { backgroundColor: theme.backgroundPrimary }]}>
      {isIos ? (
        <Pressable aria-hidden tabIndex={-1} onPress={goBack} style={StyleSheet.absoluteFill} />
      ) : (
        <ScreenHeader
          {...(hasBackButton ? { onBackPressed: goBack, style: styles.header } : { onClosePressed: goBack })}
        />
      )}
      <View
        style={[
          styles.content,
          isIos ? [styles.card, { height, backgroundColor: theme.elevation }] : styles.page,
          { paddingBottom: bottom || 32 },
        ]}
      >
        {children}
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1, justifyContent: 'flex-end' },
  header: { paddingHorizontal: 16 },
  content: { padding: 16 },
  card: { flexShrink: 1, borderTopStartRadius: 20, borderTopEndRadius: 20 },
  page: { flex: 1 },
});
