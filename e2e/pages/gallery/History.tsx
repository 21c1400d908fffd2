/*
 * Draws history rows for TON, jettons and Solana from made-up records, covering pending, finished,
 * failed and suspicious ones. The data is built once, when the module loads, and TON and Solana
 * items pass through the app's own formatting functions before they reach the row components. The
 * component itself holds no state: it maps those arrays to rows and adds the empty state, the
 * skeleton and a rolling number.
 */
import { View } from 'react-native';
import { BatchAvatars } from '@/screens/history/components/BatchAvatars';
import { JettonTransactionView } from '@/screens/history/list/components/JettonTransactionView';
import { TransactionsEmptyState } from '@/screens/history/list/components/TransactionsEmptyState';
import { TransactionsSkeleton } from '@/screens/history/list/components/TransactionsSkeleton';
import { TransactionView } from '@/screens/history/list/components/TransactionView';
import { PendingTransactionsList } from '@/screens/history/pending/components/PendingTransactions';
import { UnifiedSolanaTransactionView } from '@/screens/history/solana/components/UnifiedSolanaTransactionView';
import { AnimatedNumber } from '@/screens/home/solana/components/AnimatedNumber';
import { formatTransaction } from '@/sync/history/formatTransactions';
import { prepareMessages } from '@/sync/history/prepareMessages';
import { createUnifiedPendingSolanaTransaction, createUnifiedSolanaTransaction } from '@/sync/history/unified';
import {
  friend,
  jettonWallet,
  madeUpAddress,
  madeUpContext,
  madeUpJettonTransfer,
  madeUpRecord,
  madeUpSolanaAddress,
  madeUpSolanaTransaction,
  madeUpTokenBody,
  madeUpTransaction,
  noticeOf,
  owner,
} from '@/testing/madeUpHistory';
import { commentBody } from '@/ton/comment';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Sample } from './Sample';

/**
 * Gives each message its own recipient: batchOf(3) sends to the made-up addresses 20, 21 and 22,
 * so the avatars of a batch belong to different parties.
 */
const batchOf = (count: number) =>
  madeUpTransaction({ sent: Array.from({ length: count }, (_, index) => ({ party: madeUpAddress(20 + index) })) });

/**
 * The order matches the sample's name: received, large, spam, tokens, failed, batch. Keep the two
 * in step, as the rows carry no other caption. The entry with lt 6 passes neither sent nor
 * received and takes the place of the failed one.
 */
const transactions = [
  madeUpTransaction({ lt: 2, received: { body: commentBody('A comment that is too long for the one line it gets') } }),
  madeUpTransaction({ lt: 3, sent: [{ value: 123_456_789_012_345_678n }] }),
  madeUpTransaction({ lt: 4, received: { value: 1n, body: commentBody('Claim your prize') } }),
  madeUpTransaction({ lt: 5, received: { party: jettonWallet, body: noticeOf(1_500_000n) } }),
  madeUpTransaction({ lt: 6 }),
  batchOf(3),
].map((transaction) => formatTransaction(transaction, madeUpContext()));

/**
 * The symbol does three jobs: it is shown, it is the React key and so must be unique, and a
 * leading "USDT" marks the row as scam and unverified. "BEAN" and "FAILED" therefore count as
 * verified. The last amount is 24 nines, kept as a string because a number could not hold it
 * exactly; with 6 decimals it has 18 digits before the point.
 */
const transfers = [
  { symbol: 'BEAN', tx: madeUpJettonTransfer() },
  { symbol: 'FAILED', tx: madeUpJettonTransfer({ transaction_aborted: true }) },
  {
    symbol: 'USDT WITH A VERY LONG SYMBOL',
    tx: madeUpJettonTransfer({ source: `${friend}`, destination: `${owner}` }),
  },
  { symbol: 'USDT HUGE', tx: madeUpJettonTransfer({ amount: '9'.repeat(24) }) },
];

/**
 * Amounts grow by five digits per token, 10^8, 10^13, 10^18 and 10^23, which at 6 decimals is 100
 * up to 10^17. The exponent goes through BigInt because ** does not mix bigint and number.
 */
const manyTokens = ['USDT', 'USDT WITH A VERY LONG SYMBOL', 'שקל', 'BEAN'].map((symbol, index) => ({
  master: madeUpAddress(30 + index),
  symbol,
  decimals: 6,
  amount: 10n ** BigInt(8 + 5 * index),
}));
/**
 * The two batches have a null address, as they have no single recipient. One names no contents,
 * the other lists four tokens and coins besides.
 */
const records = [
  madeUpRecord(),
  madeUpRecord({ seqno: 6, status: 'sent', body: madeUpTokenBody }),
  madeUpRecord({ seqno: 7, status: 'timed-out', address: null, body: { type: 'batch' } }),
  madeUpRecord({ seqno: 8, address: null, body: { type: 'batch', tokens: manyTokens, coins: 2_000_000_000n } }),
];

const [solanaOwner, solanaFriend] = [madeUpSolanaAddress(1), madeUpSolanaAddress(2)];
/**
 * Seen from solanaOwner, the first movement comes in and the second goes out. With SOL's nine
 * decimals they are 1.5 and 0.000005. The failed transaction below takes slice(1), so only the
 * outgoing one.
 */
const nativeTransfers = [
  { fromUserAccount: solanaFriend, toUserAccount: solanaOwner, amount: 1_500_000_000 },
  { fromUserAccount: solanaOwner, toUserAccount: solanaFriend, amount: 5000 },
];
/**
 * The const assertion keeps type as the literal 'tx' and not string, so the spread copies below
 * still fit a union told apart by that field.
 */
const solanaTransfer = {
  type: 'tx',
  time: 1000,
  tx: { amount: 500_000_000n, token: null, target: solanaFriend },
} as const;
/**
 * Pending and finished transactions come from different sources, and the two create functions
 * bring them to one item shape that a single row component can draw. Array map also passes the
 * index as a second argument, which matters if either function gains an optional parameter.
 */
const solanaItems = [
  ...[
    { ...solanaTransfer, id: 'sending', status: 'pending' } as const,
    { ...solanaTransfer, id: 'failed', status: 'timed-out', hasFailed: true } as const,
  ].map(createUnifiedPendingSolanaTransaction),
  createUnifiedPendingSolanaTransaction({
    type: 'instructions',
    id: 'sent',
    time: 1000,
    status: 'sent',
    instructions: ['depositCard', 'new'].map((name) => ({ program: 'Nuvela', programId: '', name })),
  }),
  ...[
    madeUpSolanaTransaction({ nativeTransfers }),
    madeUpSolanaTransaction({
      signature: 'lost',
      nativeTransfers: nativeTransfers.slice(1),
      transactionError: 'Error',
    }),
  ].map(createUnifiedSolanaTransaction),
];

const nothing = () => {};
const row = { owner: `${owner}`, onPress: nothing, onLongPress: nothing };
/**
 * The negative margin widens the sample by 16 on both sides, and the zero gap lets rows follow
 * each other directly.
 */
const fullWidth = { marginHorizontal: -16, gap: 0 };

/**
 * The theme hook is called inside the JSX below. That works because the expression runs on every
 * render; it must not move into a condition or a map callback.
 */
export function History() {
  return (
    <>
      <Sample name="Batches of 2, 3, 4 and 5 messages" row>
        {[2, 3, 4, 5].map((count) => (
          <BatchAvatars
            key={count}
            messages={prepareMessages(batchOf(count).outMessages, madeUpContext())}
            size={68}
            borderWidth={2.5}
          />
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
            isVerified={!symbol.startsWith('USDT')}
            {...row}
          />
        ))}
      </Sample>
      <Sample name="Solana: pending, failed, instructions; two movements, failed" style={fullWidth}>
        {solanaItems.map((item) => (
          <UnifiedSolanaTransactionView key={item.id} item={item} owner={solanaOwner} type="native" />
        ))}
      </Sample>
      <Sample name="A number whose digits roll">
        <AnimatedNumber
          number={1234567.089}
          decimalPlaces={4}
          typography={{ fontSize: 32, lineHeight: 38 }}
          color={useTheme().accentGreen}
        />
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
