/*
 * Draws a row with an icon, a title, a hint and a chevron, which either calls a handler or runs an
 * asynchronous action. `useAction` supplies both the runner and the flag that marks the row busy;
 * while that flag is set, a spinner stands in for the chevron and the hint is gone.
 */
import { memo } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import Animated from 'react-native-reanimated';
import { Icon } from '../icons/Icon';
import { useTheme } from '../theme/ThemeProvider';
import { Typography } from '../theme/typography';
import { LeftIcon, type LeftIconProps } from './LeftIcon';
import { Press } from './Press';
import { Spinner } from './Spinner';
import { useAction } from './useAction';
import { useAnimatedPressedInOut } from './useAnimatedPressedInOut';

interface ItemButtonProps extends LeftIconProps {
  title: string;
  hint?: string;
  /**
   * Changes only the colour and weight of the title; nothing is asked before the press takes
   * effect.
   */
  dangerZone?: boolean;
  /** Wins over `action`. */
  onPress?: () => void;
  /** The row is busy until it has ended. */
  action?: () => Promise<unknown>;
}

export const ItemButton = memo(function ItemButton(props: ItemButtonProps) {
  const { title, hint, dangerZone, onPress, action, leftIcon, leftIconComponent } = props;
  const theme = useTheme();
  const [isRunning, run] = useAction();
  // The press is shown on the inner view, which takes `animatedStyle`. That is why `Press` gets
  // `null` for its own pressed style.
  const { animatedStyle, onPressIn, onPressOut } = useAnimatedPressedInOut();

  return (
    <Press
      role="button"
      busy={isRunning}
      onPress={onPress ?? (action && (() => run(action)))}
      onPressIn={onPressIn}
      onPressOut={onPressOut}
      pressedStyle={null}
      style={styles.press}
    >
      <Animated.View style={[styles.row, animatedStyle]}>
        <LeftIcon leftIcon={leftIcon} leftIconComponent={leftIconComponent} />
        <Text
          style={[
            dangerZone ? Typography.medium17_24 : Typography.semiBold17_24,
            styles.title,
            { color: dangerZone ? theme.accentRed : theme.textPrimary },
          ]}
        >
          {title}
        </Text>
        {hint && !isRunning ? (
          <Text numberOfLines={1} style={[Typography.regular17_24, styles.hint, { color: theme.textSecondary }]}>
            {hint}
          </Text>
        ) : null}
        <View style={styles.end}>
          {isRunning ? (
            <Spinner size="small" color={theme.textSecondary} aria-hidden />
          ) : (
            <Icon name="chevronDown" size={16} color={theme.iconPrimary} style={styles.chevron} />
          )}
        </View>
      </Animated.View>
    </Press>
  );
});

/**
 * The end slot is 16 wide whatever it holds, so the title doesn't shift when the spinner comes.
 * The hint doesn't shrink but stops at half the row, so a long title is the one to give way.
 * Turned by -90 degrees, the down chevron points right.
 */
const styles = StyleSheet.create({
  press: { width: '100%', outlineOffset: -2, borderRadius: 20 },
  row: { flexDirection: 'row', alignItems: 'center', padding: 20 },
  title: { flexGrow: 1, flexShrink: 1 },
  hint: { marginLeft: 8, flexShrink: 0, maxWidth: '50%' },
  end: { marginLeft: 8, width: 16, alignItems: 'center' },
  chevron: { transform: [{ rotate: '-90deg' }] },
});
