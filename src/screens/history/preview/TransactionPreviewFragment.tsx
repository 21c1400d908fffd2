import { t } from '@/i18n/t';
import { fragment, useParams } from '@/navigation/fragment';
import { extraCurrencyFromTransaction, type TonTransaction } from '@/sync/history/formatTransactions';
import { usePreparedMessages, useWholeTransaction } from '@/sync/history/useFormatContext';
import { plainAmountText } from '@/ui/format/amountTexts';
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
  const theme = useTheme();
  const owner = usePreviewOwner();
  const tx = useWholeTransaction(useParams<'Transaction'>().transaction, owner);
  const { base, item } = tx;
  const { kind, status } = base.parsed;
  const messages = usePreparedMessages(base.outMessages, owner);
  const party = useCounterparty(partyOfTransaction(tx, 'preview'));
  const spam = isTxSPAM(tx, useSpamCheckContext());
  const op = useProvenOp(base.operation.op, party.friendly);
  const forced = usePartyService(party, op?.res === 'known.cashback');

  const isBatch = base.outMessagesCount > 1;
  const sign = kind === 'out' ? '-' : '+';
  const color = kind === 'out' || spam ? theme.textPrimary : theme.accentGreen;
  const shownOp = op?.res === 'tx.tokenTransfer' && !tx.jettonMaster ? undefined : op;
  const nuvelaOp = nuvelaOpOf(op);
  const idRow = <TxInfo id={base} owner={owner} />;

  const avatar =
    isBatch && !forced ? (
      <BatchAvatars
        messages={base.outMessages}
        size={HEAD_AVATAR_SIZE}
        icProps={smallBadge}
        borderWidth={2.5}
        backgroundColor={theme.surfaceOnBg}
        showSpamBadge
      />
    ) : (
      <PreviewAvatar party={party} forced={forced} spam={spam} />
    );

  return (
    <PreviewFrame time={base.time} again={previewToTransferParams(tx, party.shown)}>
      <HeadCard
        avatar={avatar}
        title={titleOf(tx)}
        subtitle={party.name ? <NameLine party={party} /> : shownOp ? <OperationLine op={shownOp} /> : null}
      >
        {status === 'failed' ? (
          <FailedLine />
        ) : isBatch ? (
          messages.map(({ index, amountString }) =>
            amountString ? (
              <HeadAmount key={index} isSmall>
                {plainAmountText(amountString)}
              </HeadAmount>
            ) : null,
          )
        ) : (
          <>
            <HeadAmount color={color} isScam={tx.isScam}>
              {amountOf(tx)}
            </HeadAmount>
            {item.kind === 'ton' ? <HeadWorth sign={sign} amount={item.amount} /> : null}
          </>
        )}
        <ExtraCurrencyAmounts carried={extraCurrencyFromTransaction(tx)} owner={owner} sign={sign} color={color} />
      </HeadCard>
      {nuvelaOp ? <NuvelaOpView op={nuvelaOp} targetKind={party.contractInfo?.kind} /> : null}
      {isBatch ? (
        <>
          <PreviewMessages outMessages={messages} />
          <Rows>{idRow}</Rows>
        </>
      ) : (
        <>
          <CommentCard comment={base.operation.comment} spam={spam} />
          <PreviewParties owner={owner} party={party} kind={kind}>
            {idRow}
          </PreviewParties>
        </>
      )}
      <FeeCard fee={feeOfTransaction(base)} />
    </PreviewFrame>
  );
}

const smallBadge = { size: 14, borderWidth: 2, position: 'bottom' } as const;

function titleOf({ base: { parsed, outMessagesCount } }: TonTransaction): string {
  if (parsed.kind === 'out') return t(parsed.status === 'pending' ? 'tx.sending' : 'tx.sent');
  return t(outMessagesCount > 1 ? 'tx.batch' : parsed.bounced ? 'tx.bounced' : 'tx.received');
}

function amountOf({ base, item, jettonDecimals, symbolText }: TonTransaction): string {
  const isOutgoing = base.parsed.kind === 'out';
  const value = isOutgoing ? -item.amount : item.amount;
  const digits = valueText({ value, decimals: jettonDecimals, precision: 9, forcePrecision: isOutgoing });
  return isolateSuffix(digits.join(''), symbolText).join('');
}
