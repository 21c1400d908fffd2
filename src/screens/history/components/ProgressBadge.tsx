import { StyleSheet, View } from 'react-native';
import type { PendingTransactionStatus } from '@/sync/transfers/pendingRecords';
import { PendingIcon } from '@/ui/components/PendingIcon';
import { Icon } from '@/ui/icons/Icon';
import { useTheme } from '@/ui/theme/ThemeProvider';

interface ProgressBadgeProps {
  status: PendingTransactionStatus;
  /** Of what the avatar stands on. */
  background: string;
}

/** Says on an avatar how far a transfer is. Sent ones have a plain tick: the blue badge would call the recipient verified. */
export function ProgressBadge({ status, background }: ProgressBadgeProps) {
  const theme = useTheme();
  if (status === 'pending') return <PendingIcon borderColor={background} />;
  if (status === 'timed-out') return null;
  return (
    <View style={[styles.sent, { backgroundColor: background }]} aria-hidden>
      <Icon name="check" size={16} color={theme.accentGreen} />
    </View>
  );
}

const styles = StyleSheet.create({
  sent: {
    position: 'absolute',
    right: -2,
    bottom: -2,
    width: 20,
    height: 20,
    borderRadius: 10,
    alignItems: 'center',
    justifyContent: 'center',
  },
});
