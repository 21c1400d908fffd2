/*
 * Stands in for an asset's screen with pale shapes where icon, amount and buttons will be. The
 * header works already, so the user can go back without waiting; only the shapes are announced as
 * progress.
 */
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { t } from '@/i18n/t';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { ACTION_ROW_HEIGHT } from '@/ui/assets/cardLayout';
import { ScreenHeader } from '@/ui/components/ScreenHeader';
import { useStatusBarOnFocus } from '@/ui/components/useStatusBarOnFocus';
import { LoadingNote } from '@/ui/feedback/WaitNote';
import { useTheme } from '@/ui/theme/ThemeProvider';

/** An asset's screen while nothing is known of it. */
export function AssetSkeleton() {
  const theme = useTheme();
  const { goBack } = useTypedNavigation();
  const { top } = useSafeAreaInsets();
  useStatusBarOnFocus();
  const shape = { backgroundColor: theme.divider };
  return (
    <View style={[styles.screen, { paddingTop: top, backgroundColor: theme.backgroundPrimary }]}>
      <ScreenHeader onBackPressed={goBack} style={styles.header} />
      <View role="progressbar" aria-label={t('common.loading')} style={styles.shapes}>
        <View style={[styles.icon, shape]} />
        <View style={[styles.balance, shape]} />
        <View style={[styles.actions, shape]} />
      </View>
      <LoadingNote />
    </View>
  );
}

/**
 * The measures follow AssetScreen, so that little moves when it takes over: 24 above an icon of
 * 72, then 16 down to the amount. The 44 above the buttons is made of that screen's margins of 4
 * and 24, with 16 left for the line of worth.
 */
const styles = StyleSheet.create({
  screen: { flex: 1 },
  header: { paddingHorizontal: 16 },
  shapes: { alignItems: 'center', paddingVertical: 24, paddingHorizontal: 16, opacity: 0.5 },
  icon: { width: 72, height: 72, borderRadius: 36 },
  balance: { width: 180, height: 38, marginTop: 16, borderRadius: 12 },
  actions: { width: '100%', height: ACTION_ROW_HEIGHT, marginTop: 44, borderRadius: 20 },
});
