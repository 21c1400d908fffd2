/*
 * Shows one transaction of the TON history, as a batch or as a single transfer. The root component
 * loads the whole transaction and hands it with the owner to one of two previews. Both use the
 * same frame, title helper and fee card, but the batch lists its messages where the single one
 * shows a party, an operation and a comment. The two helpers at the end are plain functions
 * without hooks.
 */
import { t } from '@/i18n/t';
import { fragment, useParams } from '@/navigation/fragment';
import { extraCurrencyFromTransaction, type TonTransaction } from '@/sync/history/formatTransactions';
import { useWholeTransaction, type WholeTransaction } from '@/sync/history/useFormatContext';
import type { Address } from '@/ton/address';
import { coinsText } from '@/ui/format/amountTexts';
import { isolateSuffix } from '@/ui/format/isolate';
import { valueText } from '@/ui/format/valueText';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { HEAD_AVATAR_SIZE, HeadAmount, HeadCard, HeadWorth } from '@/ui/transfer/HeadCard';
import { useProvenOp } from '@/ui/transfer/mayNameService';
import { NuvelaOpView } from '@/ui/transfer/NuvelaOpView';
import { nuvelaOpOf } from '@/ui/transfer/nuvelaOp';
import { Rows } from '@/ui/transfer/rows';
import { BatchAvatars } from '../components/BatchAvatars';
import { partyOfTransaction, useCounterparty, usePartyService } from '../data/counterparty';
import { previewToTransferParams } from '../data/sendAgain';
import { isTxSPAM, useSpamCheckContext } from '../data/spam';
import { BatchAmounts } from './components/BatchAmounts';
import { CommentCard, FeeCard } from './components/cards';
import { ExtraCurrencyAmounts, FailedLine, NameLine, OperationLine, PreviewAvatar } from './components/head';
import { PreviewFrame } from './components/PreviewFrame';
import { PreviewMessages } from './components/PreviewMessages';
import { PreviewParties } from './components/PreviewParties';
import { TxInfo } from './components/TxInfo';
import { feeOfTransaction } from './data/fees';
import { usePreviewOwner } from './data/usePreviewOwner';

/** All about one transaction of the TON history. A row of a batch opens the whole batch. */
export const TransactionPreviewFragment = fragment(TransactionPreview);

function TransactionPreview() {
  const owner = usePreviewOwner();
  const whole = useWholeTransaction(useParams<'Transaction'>().transaction, owner);
  // The test is on the loaded transaction, not on the route's. The previews call different hooks,
  // so they are separate components: if the answer changes, React mounts the other one instead of
  // meeting a new order of hooks.
  const Preview = whole.transaction.isBatch ? BatchPreview : SinglePreview;
  return <Preview {...whole} owner={owner} />;
}

type PreviewProps = WholeTransaction & { owner: Address };

function BatchPreview({ transaction, messages, failed, owner }: PreviewProps) {
  const theme = useTheme();
  // Two lists are in use below: avatars, amounts and message rows take the filtered one, while the
  // fee is worked out from all messages, the relay's included.
  const { base, status } = transaction;
  // What went to the relay is the fee.
  const sent = messages.filter(({ type }) => type === 'message');
  const avatar = (
    <BatchAvatars
      messages={sent}
      size={HEAD_AVATAR_SIZE}
      icProps={smallBadge}
      borderWidth={2.5}
      backgroundColor={theme.surfaceOnBg}
      showSpamBadge
    />
  );
  // A batch offers no repeat, hence the null. A failed one loses its amounts, but the extra
  // currencies stay, with a sign taken from the base transaction's own kind.
  return (
    <PreviewFrame time={base.time} again={null}>
      <HeadCard avatar={avatar} title={titleOf(transaction)}>
        {status === 'failed' ? <FailedLine /> : <BatchAmounts messages={sent} failed={failed} />}
        <ExtraCurrencyAmounts
          carried={extraCurrencyFromTransaction(transaction)}
          owner={owner}
          sign={base.parsed.kind === 'out' ? '-' : '+'}
        />
      </HeadCard>
      <PreviewMessages outMessages={sent} />
      <Rows>
        <TxInfo id={base} owner={owner} />
      </Rows>
      <FeeCard fee={feeOfTransaction(base, messages)} />
    </PreviewFrame>
  );
}

function SinglePreview({ transaction: tx, messages, owner }: PreviewProps) {
  const theme = useTheme();
  const { base, item, coins, isOutgoing } = tx;
  const party = useCounterparty(partyOfTransaction(tx, 'preview'));
  // The operation is checked against this party's address, so the party has to be known first. The
  // result is used for the subtitle, the service view and the next hook but one.
  const op = useProvenOp(tx.operation.op, party.friendly, { isOutgoing, hasTokens: item.kind === 'token' });
  const spam = isTxSPAM(tx, useSpamCheckContext());
  // Needs the proven operation, not the one the transaction merely claims, so it has to come after
  // useProvenOp.
  const forced = usePartyService(party, op?.res === 'known.cashback');

  // Goes to the coins, the worth and the extra currencies. The main amount gets none, because
  // amountOf already writes the sign into its text.
  const sign = isOutgoing ? '-' : '+';
  // Green is kept for money that came in and isn't spam. Incoming spam still has its plus sign,
  // but in the plain text colour.
  const color = isOutgoing || spam ? theme.textPrimary : theme.accentGreen;
  const nuvelaOp = nuvelaOpOf(op);

  // A party's name takes the subtitle before the operation does. A failure hides the amount, coins
  // and worth together, while the extra currencies are outside that choice and stay. Worth is
  // shown for a TON item only.
  return (
    <PreviewFrame time={base.time} again={previewToTransferParams(tx, party.shown)}>
      <HeadCard
        avatar={<PreviewAvatar party={party} forced={forced} spam={spam} />}
        title={titleOf(tx)}
        subtitle={party.name ? <NameLine party={party} /> : op ? <OperationLine op={op} /> : null}
      >
        {tx.status === 'failed' ? (
          <FailedLine />
        ) : (
          <>
            <HeadAmount color={color} isScam={tx.isScam}>
              {amountOf(tx)}
            </HeadAmount>
            {coins ? (
              <HeadAmount sign={sign} color={color}>
                {coinsText(coins)}
              </HeadAmount>
            ) : null}
            {item.kind === 'ton' ? <HeadWorth sign={sign} amount={item.amount} /> : null}
          </>
        )}
        <ExtraCurrencyAmounts carried={extraCurrencyFromTransaction(tx)} owner={owner} sign={sign} color={color} />
      </HeadCard>
      {nuvelaOp ? <NuvelaOpView op={nuvelaOp} account={party.friendly} /> : null}
      <PreviewParties owner={owner} party={party} kind={isOutgoing ? 'out' : 'in'}>
        <TxInfo id={base} owner={owner} />
      </PreviewParties>
      <CommentCard comment={tx.operation.comment} spam={spam} />
      <FeeCard fee={feeOfTransaction(base, messages)} />
    </PreviewFrame>
  );
}

/**
 * Kept outside the component, so each render passes the same object.
 */
const smallBadge = { size: 14, borderWidth: 2, position: 'bottom' } as const;

/**
 * The order of tests matters. Failure wins over everything, then direction: an outgoing batch is
 * titled as sending or sent, not as a batch. The last line is reached by incoming transactions
 * only, and there a batch wins over a bounce.
 */
function titleOf(tx: TonTransaction): string {
  if (tx.status === 'failed') return t('tx.failed');
  if (tx.isOutgoing) return t(tx.status === 'pending' ? 'tx.sending' : 'tx.sent');
  return t(tx.isBatch ? 'tx.batch' : tx.base.parsed.bounced ? 'tx.bounced' : 'tx.received');
}

function amountOf(tx: TonTransaction): string {
  const { item, isOutgoing, jettonDecimals, symbolText } = tx;
  // The sign is put on the number before formatting: an outgoing amount of 5 goes on as -5.
  const value = isOutgoing ? -item.amount : item.amount;
  // Up to here the text is in pieces, which are joined before the symbol is added. Precision is
  // forced for outgoing amounts only.
  const digits = valueText({ value, decimals: jettonDecimals, precision: 9, forcePrecision: isOutgoing });
  return isolateSuffix(digits.join(''), symbolText).join('');
}
