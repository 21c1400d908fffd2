/*
 * Draws a settled TON transaction, or a message of one, as a row. The same component covers
 * payments, tokens, failures and whole batches: a few flags worked out from the transaction decide
 * which notes and amounts appear. Counterparty and spam verdict come first, because the operation,
 * the avatar and the colours build on them. Symbol and decimals come from the transaction itself,
 * not from the list.
 */
import { memo } from 'react';
import { useNetwork } from '@/core/network';
import { useDontShowComments } from '@/core/preferences/spam';
import { t } from '@/i18n/t';
import { extraCurrencyFromTransaction, type TonTransaction } from '@/sync/history/formatTransactions';
import { NATIVE_DISPLAY_SYMBOL } from '@/ui/format/currency';
import { formatTime } from '@/ui/format/date';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { useProvenOp } from '@/ui/transfer/mayNameService';
import { ExtraCurrencyLines, RowAmount, RowNote, RowWorth } from '@/ui/transfer/rowAmounts';
import { TransactionItemLayout } from '@/ui/transfer/TransactionItemLayout';
import { type Counterparty, partyOfTransaction, useCounterparty, usePartyService } from '../../data/counterparty';
import { isTxSPAM, useSpamCheckContext } from '../../data/spam';
import { labelOfParty, titleOfTransaction } from '../../data/titles';
import { TxAvatar } from './TxAvatar';

interface TransactionViewProps {
  tx: TonTransaction;
  /** In friendly form. */
  owner: string;
  onPress: (tx: TonTransaction) => void;
  onLongPress: (tx: TonTransaction, party: Counterparty) => void;
}

/** A settled TON transaction, or one message of a batch. */
export const TransactionView = memo(function TransactionView(props: TransactionViewProps) {
  const { tx, owner, onPress, onLongPress } = props;
  const { base, message, isOutgoing, item, coins, operation, status } = tx;
  const theme = useTheme();
  const { isTestnet } = useNetwork();
  const [dontShowComments] = useDontShowComments();
  const party = useCounterparty(partyOfTransaction(tx));
  const spam = isTxSPAM(tx, useSpamCheckContext());
  // The operation is judged together with the party, the direction and whether tokens moved. Title
  // and avatar use this result, not the raw `operation.op`.
  const op = useProvenOp(operation.op, party.friendly, { isOutgoing, hasTokens: item.kind === 'token' });
  const forced = usePartyService(party, op?.res === 'known.cashback');

  // A batch as a whole has neither one counterparty nor one amount to show: with three messages
  // the row gives the count of 3, and the time moves into the subtitle. A row for a single message
  // of it has `message` and looks like a payment.
  const isWholeBatch = !message && tx.isBatch;
  // A failed incoming transfer shows no worth, while a failed outgoing one still shows it under
  // the failure note.
  const isRefused = status === 'failed' && !isOutgoing;
  const sign = isOutgoing ? '-' : '+';
  const color = isOutgoing || spam ? theme.textPrimary : theme.accentGreen;
  // An empty object stands for none, so the keys can be counted below. These lines don't depend on
  // the status.
  const carried = extraCurrencyFromTransaction(tx) ?? {};
  const time = formatTime(base.time);

  return (
    <TransactionItemLayout
      avatar={<TxAvatar party={party} forced={forced} spam={spam} isPending={status === 'pending'} />}
      title={titleOfTransaction(tx, op, isTestnet)}
      hasAmountInTitle={!!op?.options}
      spam={spam}
      subtitle={isWholeBatch ? time : labelOfParty(party)}
      time={isWholeBatch ? undefined : time}
      comment={spam && dontShowComments ? null : operation.comment}
      onPress={() => onPress(tx)}
      onLongPress={() => onLongPress(tx, party)}
    >
      {status === 'failed' ? (
        <RowNote text={t('tx.failed')} color={theme.accentRed} />
      ) : isWholeBatch ? (
        <RowNote text={t('tx.messageCount', { count: tx.outMessagesCount })} color={color} />
      ) : (
        <RowAmount
          sign={sign}
          value={item.amount}
          decimals={tx.jettonDecimals}
          precision={3}
          symbol={tx.symbolText.trim()}
          isScam={tx.isScam}
          color={color}
        />
      )}
      {coins && status !== 'failed' ? (
        <RowAmount sign={sign} value={coins} precision={3} symbol={NATIVE_DISPLAY_SYMBOL} color={color} />
      ) : null}
      {item.kind === 'ton' && !isWholeBatch && !isRefused ? <RowWorth sign={sign} amount={item.amount} /> : null}
      {Object.keys(carried).length > 0 ? (
        <ExtraCurrencyLines carried={carried} owner={owner} sign={sign} color={color} />
      ) : null}
    </TransactionItemLayout>
  );
});
