/*
 * Draws a section's heading as one pressable row, with an optional pill and an optional action at
 * its end. Folding is the owner's: a press only calls `onPress`, `expanded` tells screen readers
 * the state, and `progress` moves the pill.
 */
import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import Animated, { type SharedValue, useAnimatedStyle } from 'react-native-reanimated';
import { t } from '@/i18n/t';
import { Press } from '../components/Press';
import { Icon } from '../icons/Icon';
import type { Theme } from '../theme/palettes';
import { Typography } from '../theme/typography';
import { between } from './useFolding';

interface SectionTitleProps {
  title: string;
  theme: Theme;
  onPress: () => void;
  /** Absent for a section that doesn't fold. */
  expanded?: boolean;
  /** Of the section; with it the title has a pill that says what a press does. */
  progress?: SharedValue<number>;
  /** At the right end. */
  action?: ReactNode;
}

/**
 * `action` stands beside the Press and not within it, so pressing it doesn't fold the section too.
 * A long title shrinks to one line and leaves the pill and the action their room.
 */
export function SectionTitle({ title, theme, onPress, expanded, progress, action }: SectionTitleProps) {
  return (
    <View style={styles.row}>
      <Press
        role="button"
        label={title}
        expanded={expanded}
        onPress={onPress}
        pressedStyle={styles.pressed}
        style={styles.press}
      >
        <Text numberOfLines={1} style={[Typography.semiBold20_28, styles.title, { color: theme.textPrimary }]}>
          {title}
        </Text>
        {progress ? <FoldPill theme={theme} progress={progress} /> : null}
      </Press>
      {action}
    </View>
  );
}

/**
 * Its word is fixed to the one for hiding, since it can be read only when the section is nearly or
 * fully unfolded.
 */
function FoldPill({ theme, progress }: { theme: Theme; progress: SharedValue<number> }) {
  // Turns from pointing right to pointing down, with 45 degrees at half way. Chevron and padding
  // take 16 + 12 = 28 of the pill's least width of 32, so a shift of 2 centres it.
  const chevron = useAnimatedStyle(() => {
    const part = progress.get();
    // Folded, the chevron is alone in its pill, and stands in its middle.
    return { transform: [{ translateX: between(part, 2, 0) }, { rotate: `${90 * part}deg` }] };
  });
  // The text's width isn't known here, so the word stays less than 1 wide and invisible up to 0.9,
  // then takes its natural width at once. At 0 it leaves the layout altogether: its gap of 4 and
  // margin of 6 would otherwise widen the folded pill to 38.
  const word = useAnimatedStyle(() => {
    const part = progress.get();
    const hasRoom = part > 0.9;
    return { width: hasRoom ? 'auto' : part, opacity: hasRoom ? 1 : 0, display: part === 0 ? 'none' : 'flex' };
  });
  return (
    <View style={[styles.pill, { backgroundColor: theme.surfaceOnBg }]}>
      <Animated.View style={chevron}>
        <Icon name="chevronRight" size={16} color={theme.iconPrimary} />
      </Animated.View>
      <Animated.View style={[styles.word, word]}>
        <Text numberOfLines={1} style={[Typography.medium13_18, { color: theme.textSecondary }]}>
          {t('common.hide')}
        </Text>
      </Animated.View>
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', gap: 8, minHeight: 34, paddingHorizontal: 16 },
  press: { flexGrow: 1, flexShrink: 1, flexDirection: 'row', alignItems: 'center', gap: 8, minHeight: 34 },
  pressed: { opacity: 0.8 },
  title: { flexShrink: 1 },
  pill: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 4,
    height: 34,
    minWidth: 32,
    borderRadius: 17,
    paddingHorizontal: 6,
  },
  word: { overflow: 'hidden', marginRight: 6 },
});
