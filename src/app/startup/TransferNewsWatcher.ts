import { useEffect } from 'react';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { t } from '@/i18n/t';
import { opened } from '@/navigation/lockGate';
import { setbackTexts } from '@/screens/transfer/data/announceOutcome';
import { openSolanaTransfers } from '@/screens/transfer/solana/data/openSolanaTransfers';
import { solanaErrorText } from '@/screens/transfer/solana/data/solanaErrors';
import { openTransfers } from '@/sync/transfers/openTransfers';
import type { TransferNews } from '@/sync/transfers/transferNews';
import { showAlert } from '@/ui/feedback/showAlert';
import { useToaster } from '@/ui/feedback/Toasts';
import { ToastDuration, type Toaster } from '@/ui/feedback/toastStack';
import { paymentText, solanaPaymentText } from '@/ui/transfer/paymentText';

/** The toast may come over any screen: it stands above a tab bar, and above a screen's main button. */
const CLEARANCE = 88;

interface Notice extends Pick<TransferNews<unknown, unknown>, 'isCorrection' | 'heard'> {
  /** Which payment it is about. */
  payment?: string;
  /** Null when all went through. */
  setback: [title: string, message?: string] | null;
}

/** Has the transfers of an earlier run go on, and tells what became of each that was not confirmed in time. */
export function TransferNewsWatcher(): null {
  const toaster = useToaster();
  const marginBottom = useSafeAreaInsets().bottom + CLEARANCE;
  useEffect(() => openTransfers.resume(), []);
  useEffect(() => openSolanaTransfers.resume(), []);
  useEffect(
    () =>
      openTransfers.listen((news) => {
        const { payment, network, outcome, transfer } = news;
        const texts = { payment: payment && paymentText(payment, network), setback: setbackTexts(outcome, transfer) };
        void tell({ ...news, ...texts }, toaster, marginBottom);
      }),
    [toaster, marginBottom],
  );
  useEffect(
    () =>
      openSolanaTransfers.listen((news) => {
        const { payment, outcome } = news;
        const setback: Notice['setback'] =
          outcome.status === 'sent' ? null : [t('transfer.error.gaslessFailed'), solanaErrorText(outcome.error)];
        void tell({ ...news, payment: solanaPaymentText(payment), setback }, toaster, marginBottom);
      }),
    [toaster, marginBottom],
  );
  return null;
}

async function tell(notice: Notice, toaster: Toaster, marginBottom: number): Promise<void> {
  const { payment, setback, isCorrection, heard } = notice;
  const wentThrough = t('transfer.outcome.wentThrough');
  if (setback || isCorrection) {
    const [title, message] = setback ?? [wentThrough];
    const lines = [payment, message].filter(Boolean).join('\n');
    return void showAlert(title, lines, [{ text: t('common.ok'), onPress: heard }]);
  }
  // Alerts wait behind the lock by themselves; a toast would pass unseen.
  await opened();
  const message = payment ? `${wentThrough}\n${payment}` : wentThrough;
  toaster.push({ message, type: 'success', duration: ToastDuration.LONG, marginBottom });
  heard();
}
