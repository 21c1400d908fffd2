/*
 * Draws the end of a pressable row, a chevron at rest and a looping ring while busy.
 */
import { StyleSheet } from 'react-native';
import { CircularProgress } from '@/ui/components/CircularProgress';
import { Icon } from '@/ui/icons/Icon';
import { useTheme } from '@/ui/theme/ThemeProvider';

/** A chevron, or a ring of `ringSize` while the row waits for the device. */
export function RowEnd({ isBusy, ringSize }: { isBusy: boolean; ringSize: number }) {
  const theme = useTheme();
  if (!isBusy) return <Icon name="chevronRight" size={16} color={theme.iconPrimary} />;
  // The ring fills in six seconds and starts over. It only shows that something is going on, not
  // how far it has come.
  return (
    <CircularProgress
      progress={100}
      animateFromValue={0}
      duration={6000}
      size={ringSize}
      width={2}
      color={theme.accent}
      loop
      style={styles.fromTop}
    />
  );
}

const styles = StyleSheet.create({
  fromTop: { transform: [{ rotate: '-90deg' }] },
});
