/*
 * Draws a link that opens the full list of a section's items. It grows and fades in with the
 * section's `progress`, and a press hands `fullList` to the action that the surrounding screens
 * provide through context.
 */
import { StyleSheet, Text } from 'react-native';
import Animated, { type SharedValue, useAnimatedStyle } from 'react-native-reanimated';
import { t } from '@/i18n/t';
import { Press } from '../components/Press';
import { useScreenActions } from '../screenActions';
import { useTheme } from '../theme/ThemeProvider';
import { Typography } from '../theme/typography';
import type { LimitConfig } from './limitConfig';
import { unseen } from './useFolding';

interface ShowMoreRowProps {
  /** Of the section above: 0 folded, 1 unfolded. */
  progress: SharedValue<number>;
  fullList: LimitConfig['fullList'];
}

/** Leads from a section that doesn't show all its rows to the list that does. */
export function ShowMoreRow({ progress, fullList }: ShowMoreRowProps) {
  const theme = useTheme();
  const { openProductsList } = useScreenActions();
  // Half way the row is 24 high and half opaque, and `overflow` cuts off what doesn't fit yet. The
  // section above has to leave room for the full 48.
  const style = useAnimatedStyle(() => {
    const part = progress.get();
    return { height: 48 * part, opacity: part, ...unseen(part === 0) };
  });
  // Stands below the hooks, which have to run in the same order whether or not the action is
  // there.
  if (!openProductsList) return null;
  return (
    <Animated.View style={[styles.row, style]}>
      <Press role="link" onPress={() => openProductsList(fullList)}>
        <Text style={[Typography.medium15_20, { color: theme.accent }]}>{t('common.showMore')}</Text>
      </Press>
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  row: { alignItems: 'center', justifyContent: 'center', overflow: 'hidden' },
});
