/*
 * Makes a request's row pressable and adds a dot to it; all properties but `onPress` go on to the
 * row.
 */
import type { ComponentProps } from 'react';
import { StyleSheet, View } from 'react-native';
import { Press } from '@/ui/components/Press';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { RequesterRow } from '@/ui/transfer/Requester';

type DappRequestButtonProps = ComponentProps<typeof RequesterRow> & { onPress: () => void };

/** The row of a request that waits: the app's picture wears a red dot. */
export function DappRequestButton({ onPress, ...row }: DappRequestButtonProps) {
  const theme = useTheme();
  // The border counts towards the width of 12, so the red part is 8 across. `badge` is set after
  // the spread and overrides one from the caller.
  const dot = <View style={[styles.dot, { backgroundColor: theme.accentRed, borderColor: theme.surfaceOnBg }]} />;
  return (
    <Press role="button" onPress={onPress} pressedStyle={null} style={styles.row}>
      <RequesterRow {...row} badge={dot} />
    </Press>
  );
}

const styles = StyleSheet.create({
  row: { padding: 20, borderRadius: 20 },
  dot: { position: 'absolute', top: -2, right: -2, width: 12, height: 12, borderRadius: 6, borderWidth: 2 },
});
