/*
 * Shows how many errors the device has stored and the latest few of them, and lets the developer
 * send or clear them all. The list on display is a snapshot taken from the log, so whatever may
 * have changed the log has to end in a refresh. Sending and clearing both do so through finish,
 * which also ends the progress and shows a toast. While progress is set, both buttons are
 * disabled, so the two can't overlap.
 */
import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { useLeavingSignal } from '@/core/lifecycle/useLeavingSignal';
import { clearAllErrorLogs, type ErrorLog, getErrorLogs } from '@/core/log';
import { fragment } from '@/navigation/fragment';
import { RoundButton } from '@/ui/components/RoundButton';
import { showAlert } from '@/ui/feedback/showAlert';
import { useToaster } from '@/ui/feedback/Toasts';
import { ToastDuration, type ToastType } from '@/ui/feedback/toastStack';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';
import { IconRow } from '../components/IconRow';
import { Group } from './components/Group';
import { ToolsScreen } from './components/ToolsScreen';
import { sendErrorLogs } from './data/sendErrorLogs';

/** The errors that the device has kept, and the way to the maker for them. */
export const DevErrorLogsFragment = fragment(DevErrorLogsScreen);

/**
 * Counted from the end of the list and then reversed: of eight records, those at indexes 3 to 7
 * are shown, with 7 on top.
 */
const RECENT = 5;

function DevErrorLogsScreen() {
  const theme = useTheme();
  const toaster = useToaster();
  const leavingSignal = useLeavingSignal();
  // The function itself is passed, so the log is read on mount and not on every render. An error
  // logged later shows up only after a refresh.
  const [records, setRecords] = useState(getErrorLogs);
  const [progress, setProgress] = useState<{ attempted: number; total: number }>();
  const isDisabled = progress !== undefined || records.length === 0;
  // Undefined while nothing is being sent, which gives the button its usual title back. At the
  // start it already reads 0/total, since the progress object is truthy even with nothing
  // attempted.
  const sending = progress && `Sending... (${progress.attempted}/${progress.total})`;

  const refresh = () => setRecords(getErrorLogs());
  // Clears the progress before anything else can keep the buttons disabled, then reads the log
  // again, so the count shows what is really left.
  const finish = (message: string, type: ToastType = 'default') => {
    setProgress(undefined);
    refresh();
    toaster.show({ message, type, duration: ToastDuration.SHORT });
  };
  const sendAll = async () => {
    // Read again instead of taken from the snapshot, as errors may have been logged since. The
    // total in the progress is the length of this same list.
    const stored = getErrorLogs();
    if (stored.length === 0) return finish('No errors to send');
    const signal = leavingSignal();
    // Called with 0 before the first attempt, which disables the buttons at once; afterwards the
    // sender calls it with its own count.
    const onAttempted = (attempted: number) => setProgress({ attempted, total: stored.length });
    onAttempted(0);
    const { sent, failed } = await sendErrorLogs(stored, onAttempted, signal);
    // Once the screen has been left, the result is dropped: no state is set and no toast appears
    // over another screen. A single failure is enough to make the toast an error.
    if (!signal.aborted) finish(`Sent: ${sent}, Failed: ${failed}`, failed > 0 ? 'error' : 'default');
  };
  const clearAll = () => {
    clearAllErrorLogs();
    finish('All errors cleared');
  };
  // Nothing is deleted until the second button is pressed; cancelling leaves both the log and the
  // snapshot as they were.
  const askToClear = () =>
    showAlert('Clear All Errors', 'Are you sure you want to delete all stored errors?', [
      { text: 'Cancel', style: 'cancel' },
      { text: 'Clear All', style: 'destructive', onPress: clearAll },
    ]);

  return (
    <ToolsScreen title="Error Logs">
      <Group role="status" style={[styles.card, styles.count]}>
        <Text style={[Typography.semiBold32_38, { color: theme.textPrimary }]}>{records.length}</Text>
        <Text style={[Typography.regular15_20, { color: theme.textSecondary }]}>Stored Errors</Text>
      </Group>
      <RoundButton
        title={sending ?? 'Send All Errors'}
        loadingStatus={sending}
        disabled={isDisabled}
        action={sendAll}
      />
      <RoundButton title="Clear All Errors" display="secondary" disabled={isDisabled} onPress={askToClear} />
      <Group>
        <IconRow icon="reload" title="Refresh" onPress={refresh} />
      </Group>
      {records.length > 0 ? <RecentErrors records={records.slice(-RECENT).reverse()} /> : null}
    </ToolsScreen>
  );
}

/**
 * Rendered only when there are records, so the heading never stands over an empty card. Long
 * messages are cut after two lines.
 */
function RecentErrors({ records }: { records: readonly ErrorLog[] }) {
  const theme = useTheme();
  return (
    <Group style={styles.card}>
      <Text role="heading" aria-level={2} style={[Typography.semiBold17_24, { color: theme.textPrimary }]}>
        Recent Errors
      </Text>
      {records.map(({ id, timestamp, message }) => (
        <View key={id}>
          <Text numberOfLines={1} style={[Typography.regular13_18, { color: theme.textSecondary }]}>
            {new Date(timestamp).toLocaleString()}
          </Text>
          <Text numberOfLines={2} style={[Typography.regular15_20, { color: theme.textPrimary }]}>
            {message}
          </Text>
        </View>
      ))}
    </Group>
  );
}

const styles = StyleSheet.create({
  card: { padding: 20, gap: 12 },
  count: { alignItems: 'center', gap: 4 },
});
