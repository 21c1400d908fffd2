/*
 * Draws a row of round buttons with titles. The bar only lays out the children it is given, and
 * each button takes an equal share of the width through `flex: 1`, however many there are. The
 * height is a shared constant that the wallet card also reckons with, so bar and card change
 * together.
 */
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { PerfText } from '../components/PerfText';
import { Press } from '../components/Press';
import { Icon } from '../icons/Icon';
import type { IconName } from '../icons/paths';
import type { Theme } from '../theme/palettes';
import { Typography } from '../theme/typography';
import { ACTION_ROW_HEIGHT } from './cardLayout';

interface ActionBarProps {
  theme: Theme;
  /** Stands half on the card above it. */
  isOnCard: boolean;
  children: ReactNode;
}

/**
 * On a card the top margin is minus half the height, -48 for 96. What follows the bar in the same
 * column moves up with it.
 */
export const ActionBar = ({ theme, isOnCard, children }: ActionBarProps) => (
  <View style={[styles.bar, { backgroundColor: theme.surfaceOnBg }, isOnCard && styles.onCard]}>{children}</View>
);

interface ActionButtonProps {
  theme: Theme;
  icon: IconName;
  title: string;
  /**
   * Stops presses and draws the whole button at half opacity.
   */
  isDisabled?: boolean;
  /** Draws a long title smaller in place of cutting it. */
  shrinks?: boolean;
  /**
   * Has to be passed, even if as undefined. Leaving it undefined doesn't dim the button; only
   * `isDisabled` does.
   */
  onPress: (() => void) | undefined;
}

/** A round button of the bar, with its name. */
export const ActionButton = ({ theme, icon, title, isDisabled, shrinks = true, onPress }: ActionButtonProps) => (
  <Press role="button" disabled={isDisabled} onPress={onPress} style={[styles.button, isDisabled && styles.dimmed]}>
    <View style={[styles.badge, { backgroundColor: theme.accent }]}>
      <Icon name={icon} color={theme.white} />
    </View>
    <View style={styles.line}>
      <PerfText
        numberOfLines={1}
        adjustsFontSizeToFit={shrinks}
        minimumFontScale={0.7}
        style={[Typography.medium13_18, styles.title, { color: theme.textPrimary }]}
      >
        {title}
      </PerfText>
    </View>
  </Press>
);

/**
 * The negative `outlineOffset` puts an outline inside the button's edge. The badge's radius is
 * half its side of 44, which makes it a circle.
 */
const styles = StyleSheet.create({
  bar: {
    flexDirection: 'row',
    alignItems: 'center',
    height: ACTION_ROW_HEIGHT,
    marginHorizontal: 16,
    paddingHorizontal: 4,
    borderRadius: 20,
  },
  onCard: { marginTop: -ACTION_ROW_HEIGHT / 2 },
  button: { flex: 1, alignItems: 'center', gap: 6, borderRadius: 16, outlineOffset: -2 },
  dimmed: { opacity: 0.5 },
  badge: { width: 44, height: 44, borderRadius: 22, alignItems: 'center', justifyContent: 'center' },
  // A title that is drawn smaller must not move its badge.
  line: { alignSelf: 'stretch', minHeight: 18, alignItems: 'center', justifyContent: 'center' },
  title: { maxWidth: '100%', paddingHorizontal: 2, textAlign: 'center' },
});
