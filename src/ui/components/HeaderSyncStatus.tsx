/*
 * Turns a wallet's sync state into a small mark with a spoken label: a hollow ring while
 * connecting, a green dot otherwise, which may blink while updating.
 */
import { memo } from 'react';
import { View } from 'react-native';
import Animated from 'react-native-reanimated';
import { t } from '@/i18n/t';
import { useSyncState } from '@/sync/blocks/useSyncState';
import { useTheme } from '../theme/ThemeProvider';
import { useEndlessMotion } from './endlessMotion';

interface HeaderSyncStatusProps {
  /** In the network's friendly form; the selected account's when absent. */
  address?: string;
  /** Of its side. */
  size?: number;
}

const fadeOut = { from: { opacity: 1 }, to: { opacity: 0 } };

/** A dot that says how far a wallet's data is. */
export const HeaderSyncStatus = memo(function HeaderSyncStatus({ address, size }: HeaderSyncStatusProps) {
  const theme = useTheme();
  const state = useSyncState(address);
  // Asked for in every state, since hooks can't be conditional, but used only while updating. When
  // it is falsy the dot stands still.
  const blinking = useEndlessMotion(fadeOut, 800);

  // A given `size` holds for all states, so the mark then keeps its size when the state changes.
  const side = size ?? (state === 'connecting' ? 8 : 12);
  const dot = { width: side, height: side, borderRadius: side / 2 };
  const label = t(`syncStatus.${state}`);
  // At the default side of 8 the border is 2, which leaves a hole 4 wide.
  if (state === 'connecting') {
    return <View role="img" aria-label={label} style={[dot, { borderWidth: side / 4, borderColor: theme.warning }]} />;
  }
  return (
    <Animated.View
      role="img"
      aria-label={label}
      style={[
        dot,
        { backgroundColor: theme.accentGreen },
        state === 'updating' && blinking && { ...blinking, animationTimingFunction: 'ease-in-out' },
      ]}
    />
  );
});
