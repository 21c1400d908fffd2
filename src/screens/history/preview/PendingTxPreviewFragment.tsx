/*
 * Shows one pending transfer in full, following its record while the screen is open. Status,
 * arrival and the check by logical time together decide whether it failed, and that governs the
 * title, the amounts and the offer to send again. The operation is first read from the body, then
 * has to pass useProvenOp before the screen names it.
 */
import { abs } from '@/core/money/amounts';
import { useNetwork } from '@/core/network';
import { fragment, useParams } from '@/navigation/fragment';
import { addressKey } from '@/sync/cache/addressKey';
import { useArrival } from '@/sync/history/sentTokens';
import { useHasFailed } from '@/sync/history/useFormatContext';
import { useVerifyJetton } from '@/sync/jettons/known';
import { useAddressBookContext } from '@/sync/parties/AddressBookLoader';
import { resolveOperation } from '@/sync/transfers/resolveOperation';
import { parseBody } from '@/ton/messageBody';
import { coinsText, unitsText } from '@/ui/format/amountTexts';
import { HeadAmount, HeadCard, HeadWorth } from '@/ui/transfer/HeadCard';
import { useProvenOp } from '@/ui/transfer/mayNameService';
import { NuvelaOpView } from '@/ui/transfer/NuvelaOpView';
import { nuvelaOpOf } from '@/ui/transfer/nuvelaOp';
import { partyOfPending, useCounterparty, usePartyService } from '../data/counterparty';
import { pendingTxToTransferParams } from '../data/sendAgain';
import { titleOfPending } from '../data/titles';
import { usePendingAmounts } from '../data/usePendingAmounts';
import { CommentCard, FeeCard } from './components/cards';
import { ExtraCurrencyAmounts, FailedLine, NameLine, OperationLine, PreviewAvatar } from './components/head';
import { PreviewFrame } from './components/PreviewFrame';
import { PreviewParties } from './components/PreviewParties';
import { feeOfPending } from './data/fees';
import { useFollowedRecord } from './data/useFollowedRecord';
import { usePreviewOwner } from './data/usePreviewOwner';

/** All about a transfer that the history doesn't show yet. Only one that came to nothing can be sent again. */
export const PendingTxPreviewFragment = fragment(PendingTxPreview);

function PendingTxPreview() {
  const { transaction } = useParams<'PendingTransaction'>();
  const { isTestnet } = useNetwork();
  const { isDenyAddress } = useAddressBookContext();
  const owner = usePreviewOwner();
  // Everything below reads this record and not the route's transaction, which is just the starting
  // point.
  const record = useFollowedRecord(transaction, owner);
  const party = useCounterparty(partyOfPending(record));
  const { verified } = useVerifyJetton({ master: party?.friendly });

  const { body, status } = record;
  const arrival = useArrival(record, addressKey(owner, { isTestnet }));
  // Either source is enough. Keep the hook on the left: to the right of || it would be skipped
  // whenever arrival.hasFailed is true, and the order of hooks would change between renders.
  const hasFailed = useHasFailed(record.lt, owner) || arrival.hasFailed;
  const amount = abs(record.amount);
  const { tokens, coins } = usePendingAmounts(record);
  // Only a raw payload needs parsing. Token and batch bodies give null here.
  const payload = body?.type === 'payload' ? parseBody(body.cell) : null;
  // Without a party there is no account to resolve against, so nothing is claimed.
  const claimed = party && resolveOperation({ account: party.address, amount, body: payload }, isTestnet).op;
  // Called even when nothing is claimed, because a hook can't be conditional; hence the fallbacks
  // for a missing operation and party.
  const op = useProvenOp(claimed ?? undefined, party?.friendly ?? '', {
    isOutgoing: true,
    hasTokens: body?.type === 'token',
  });
  const nuvelaOp = nuvelaOpOf(op);
  // The comment is looked for in the parsed payload if there is one, else in the body itself. Not
  // all of these shapes have a comment field, so the card tests for it with 'in'.
  const commented = payload ?? body;
  const isBatch = body?.type === 'batch';
  // In a batch these stand among the amounts and give way to the failure line with them. In a
  // single transfer they stand below and stay after a failure.
  const currencies = <ExtraCurrencyAmounts carried={body?.extraCurrency} owner={owner} />;
  // Having arrived in part doesn't count by itself: without a failure or a timeout there is no
  // repeat.
  const again = hasFailed || status === 'timed-out' ? pendingTxToTransferParams(record, isTestnet) : null;

  // usePartyService is called within the markup, at a spot every render reaches, so no early
  // return may come before it. In the title's argument hasFailed follows the arrival's fields, so
  // the combined result replaces the one from useArrival.
  return (
    <PreviewFrame time={record.time} again={again}>
      <HeadCard
        avatar={<PreviewAvatar party={party} forced={usePartyService(party)} verified={verified} />}
        title={titleOfPending({ ...record, ...arrival, hasFailed })}
        subtitle={op ? <OperationLine op={op} /> : party ? <NameLine party={party} /> : null}
      >
        {hasFailed ? (
          <FailedLine />
        ) : (
          <>
            {tokens.map(({ key, isScam, ...token }) => (
              <HeadAmount key={key} isScam={isScam}>
                {unitsText(token.amount, token)}
              </HeadAmount>
            ))}
            {isBatch ? currencies : null}
            {coins || tokens.length === 0 ? <HeadAmount>{coinsText(coins)}</HeadAmount> : null}
            {tokens.length === 0 ? <HeadWorth amount={coins} /> : null}
          </>
        )}
        {isBatch ? null : currencies}
      </HeadCard>
      {nuvelaOp ? <NuvelaOpView op={nuvelaOp} account={party?.friendly ?? ''} /> : null}
      <PreviewParties owner={owner} party={party} kind="out" />
      <CommentCard
        comment={commented && 'comment' in commented ? commented.comment : null}
        spam={!!party && isDenyAddress(party.friendly)}
      />
      <FeeCard fee={feeOfPending(record)} />
    </PreviewFrame>
  );
}
