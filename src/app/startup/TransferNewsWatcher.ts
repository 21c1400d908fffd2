import { useEffect } from 'react';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { t } from '@/i18n/t';
import { opened } from '@/navigation/lockGate';
import { openSolanaTransfers } from '@/screens/solana/transfer/data/openSolanaTransfers';
import { solanaErrorText } from '@/screens/solana/transfer/data/solanaErrors';
import { announceOutcome } from '@/screens/transfer/data/announceOutcome';
import type { TransferNews } from '@/sync/transfers/createOpenTransfers';
import { openTransfers } from '@/sync/transfers/openTransfers';
import { showAlert } from '@/ui/feedback/showAlert';
import { useToaster } from '@/ui/feedback/Toasts';
import { ToastDuration, type Toaster } from '@/ui/feedback/toastStack';

/** The toast may come over any screen: it stands above a tab bar, and above a screen's main button. */
const CLEARANCE = 88;

/** Has the transfers of an earlier run go on, and tells what became of each that was not confirmed in time. */
export function TransferNewsWatcher(): null {
  const toaster = useToaster();
  const marginBottom = useSafeAreaInsets().bottom + CLEARANCE;
  useEffect(() => openTransfers.resume(), []);
  useEffect(() => openSolanaTransfers.resume(), []);
  useEffect(() => openTransfers.listen((news) => announceNews(news, toaster, marginBottom)), [toaster, marginBottom]);
  useEffect(
    () =>
      openSolanaTransfers.listen((outcome) => {
        if (outcome.status === 'sent') void announceSent(toaster, marginBottom);
        else showAlert(t('transfer.error.gaslessFailed'), solanaErrorText(outcome.error));
      }),
    [toaster, marginBottom],
  );
  return null;
}

function announceNews({ outcome, transfer }: TransferNews, toaster: Toaster, marginBottom: number): void {
  if (outcome.status === 'lapsed') showAlert(t('transfer.outcome.lapsed'), t('transfer.outcome.lapsedMessage'));
  else if (outcome.status === 'sent' && outcome.missing === 0) void announceSent(toaster, marginBottom);
  else announceOutcome(outcome, transfer);
}

async function announceSent(toaster: Toaster, marginBottom: number): Promise<void> {
  // Alerts wait behind the lock by themselves; a toast would pass unseen.
  await opened();
  toaster.push({
    message: t('transfer.outcome.wentThrough'),
    type: 'success',
    duration: ToastDuration.LONG,
    marginBottom,
  });
}
