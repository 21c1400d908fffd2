import { View } from 'react-native';
import { BatchAvatars } from '@/screens/history/components/BatchAvatars';
import { JettonTransactionView } from '@/screens/history/list/components/JettonTransactionView';
import { TransactionsEmptyState } from '@/screens/history/list/components/TransactionsEmptyState';
import { TransactionsSkeleton } from '@/screens/history/list/components/TransactionsSkeleton';
import { TransactionView } from '@/screens/history/list/components/TransactionView';
import { PendingTransactionsList } from '@/screens/history/pending/components/PendingTransactions';
import { formatTransaction } from '@/sync/history/formatTransactions';
import {
  friend,
  jettonWallet,
  madeUpAddress,
  madeUpContext,
  madeUpJettonTransfer,
  madeUpRecord,
  madeUpTokenBody,
  madeUpTransaction,
  noticeOf,
  owner,
} from '@/sync/history/madeUp';
import { commentBody } from '@/ton/comment';
import { Sample } from './Sample';

const batchOf = (count: number) =>
  madeUpTransaction({ sent: Array.from({ length: count }, (_, index) => ({ party: madeUpAddress(20 + index) })) });

const transactions = [
  madeUpTransaction({ lt: 2, received: { body: commentBody('A comment that is too long for the one line it gets') } }),
  madeUpTransaction({ lt: 3, sent: [{ value: 123_456_789_012_345_678n }] }),
  madeUpTransaction({ lt: 4, received: { value: 1n, body: commentBody('Claim your prize') } }),
  madeUpTransaction({ lt: 5, received: { party: jettonWallet, body: noticeOf(1_500_000n) } }),
  madeUpTransaction({ lt: 6 }),
  batchOf(3),
].map((transaction) => formatTransaction(transaction, madeUpContext()));

const transfers = [
  { symbol: 'BEAN', tx: madeUpJettonTransfer() },
  { symbol: 'FAILED', tx: madeUpJettonTransfer({ transaction_aborted: true }) },
  {
    symbol: 'USDT WITH A VERY LONG SYMBOL',
    tx: madeUpJettonTransfer({ source: `${friend}`, destination: `${owner}` }),
  },
  { symbol: 'USDT HUGE', tx: madeUpJettonTransfer({ amount: '9'.repeat(24) }) },
];

const records = [
  madeUpRecord(),
  madeUpRecord({ seqno: 6, status: 'sent', body: madeUpTokenBody }),
  madeUpRecord({ seqno: 7, status: 'timed-out', address: null, body: { type: 'batch' } }),
];

const nothing = () => {};
const row = { owner: `${owner}`, onPress: nothing, onLongPress: nothing };
const fullWidth = { marginHorizontal: -16, gap: 0 };

export function History() {
  return (
    <>
      <Sample name="Batches of 2, 3, 4 and 5 messages" row>
        {[2, 3, 4, 5].map((count) => (
          <BatchAvatars key={count} messages={batchOf(count).outMessages} size={68} borderWidth={2.5} />
        ))}
      </Sample>
      <Sample name="Pending">
        <PendingTransactionsList txs={records} owner={row.owner} />
      </Sample>
      <Sample name="Received, large, spam, tokens, failed, a batch as a whole" style={fullWidth}>
        {transactions.map((tx) => (
          <TransactionView key={tx.id} tx={tx} {...row} />
        ))}
      </Sample>
      <Sample name="Of one jetton: sent, failed, imitations" style={fullWidth}>
        {transfers.map(({ symbol, tx }) => (
          <JettonTransactionView
            key={symbol}
            tx={tx}
            symbol={symbol}
            decimals={6}
            isScam={symbol.startsWith('USDT')}
            {...row}
          />
        ))}
      </Sample>
      <Sample name="Empty" style={fullWidth}>
        <TransactionsEmptyState type="ton" />
      </Sample>
      <Sample name="Not read yet" style={fullWidth}>
        <View style={{ height: 320, overflow: 'hidden' }}>
          <TransactionsSkeleton />
        </View>
      </Sample>
    </>
  );
}
