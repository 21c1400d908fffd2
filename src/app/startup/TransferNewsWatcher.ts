/*
 * Takes up the open transfers of both kinds when it mounts and listens to their news. Both
 * listeners turn the payment and the outcome into texts and pass them to `tell`, which chooses
 * between an alert and a toast. An alert gets the whole notice, `heard` included; for a toast
 * `tell` calls `heard` itself.
 */
import { useEffect } from 'react';
import { AppState } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { t } from '@/i18n/t';
import { opened } from '@/navigation/lockGate';
import { keptAnswers } from '@/screens/tonconnect/data/keptAnswers';
import { setbackTexts, showSetback, type Texts } from '@/screens/transfer/data/announceOutcome';
import type { SolanaTransferNews } from '@/screens/transfer/solana/data/createOpenSolanaTransfers';
import { openSolanaTransfers } from '@/screens/transfer/solana/data/openSolanaTransfers';
import { solanaErrorText } from '@/screens/transfer/solana/data/solanaErrors';
import { openTransfers } from '@/sync/transfers/openTransfers';
import type { TransferNews } from '@/sync/transfers/transferNews';
import { toHex } from '@/ton/bytes';
import { useToaster } from '@/ui/feedback/Toasts';
import { ToastDuration, type Toaster } from '@/ui/feedback/toastStack';
import { paymentText, solanaPaymentText } from '@/ui/transfer/paymentText';

/** The toast may come over any screen: it stands above a tab bar, and above a screen's main button. */
const CLEARANCE = 88;

interface Notice extends Pick<TransferNews<unknown, unknown>, 'isCorrection' | 'final' | 'heard'> {
  /** Which payment it is about. */
  payment?: string;
  /** Null when all went through. */
  setback: Texts | null;
}

/** Has the transfers of an earlier run go on, and tells what became of each that was not confirmed in time. */
export function TransferNewsWatcher(): null {
  const toaster = useToaster();
  const marginBottom = useSafeAreaInsets().bottom + CLEARANCE;
  useEffect(
    () => openTransfers.resume(({ external }, isSent) => keptAnswers.onOutcome(toHex(external.hash()), isSent)),
    [],
  );
  useEffect(() => openSolanaTransfers.resume(), []);
  // A new toaster or bottom inset sets the listener up anew, so that `tell` doesn't work with an
  // old margin.
  useEffect(
    () =>
      openTransfers.listen((news) => {
        const { payment, network, address, outcome, transfer } = news;
        const texts = {
          payment: payment && paymentText(payment, network, address),
          setback: setbackTexts(outcome, transfer),
        };
        // `texts` must come last: it puts the written payment over the raw one of the news. A
        // missing payment stays missing, and the toast then has a single line.
        void tell({ ...news, ...texts }, toaster, marginBottom);
      }),
    [toaster, marginBottom],
  );
  useEffect(
    () =>
      openSolanaTransfers.listen((news) => {
        const texts = { payment: solanaPaymentText(news.payment), setback: solanaSetback(news.outcome) };
        void tell({ ...news, ...texts }, toaster, marginBottom);
      }),
    [toaster, marginBottom],
  );
  return null;
}

/**
 * Null stands for a payment that was sent. An unclear outcome has texts of its own; only what is
 * left after it counts as failed and has its `error` read.
 */
function solanaSetback(outcome: SolanaTransferNews['outcome']): Texts | null {
  if (outcome.status === 'sent') return null;
  if (outcome.status === 'unclear') return [t('transfer.outcome.lapsed'), t('transfer.outcome.unclearMessage')];
  return [t('transfer.error.gaslessFailed'), solanaErrorText(outcome.error)];
}

async function tell(notice: Notice, toaster: Toaster, marginBottom: number): Promise<void> {
  const { payment, setback, isCorrection, heard } = notice;
  const wentThrough = t('transfer.outcome.wentThrough');
  // Alerts wait for the user by themselves; a toast would pass unseen.
  if (setback || isCorrection || AppState.currentState === 'background') {
    // Without a setback, as in a correction or good news in the background, the went-through text
    // is the only one.
    showSetback(setback ?? [wentThrough], notice);
    return;
  }
  // Holds the toast back until the lock gate is open, so that its time doesn't start to run
  // before.
  await opened();
  const message = payment ? `${wentThrough}\n${payment}` : wentThrough;
  toaster.push({ message, type: 'success', duration: ToastDuration.LONG, marginBottom });
  // Comes after the push: a run that ends during the wait above hasn't called it yet.
  heard();
}
