/*
 * Draws one row for a transfer that is signed but not yet in the history. The record gives status
 * and body, useArrival tells what became of it, and usePendingAmounts splits it into tokens and
 * coins. From these the row picks its avatar, title, colours and amount lines, and a press opens
 * the preview with the same record.
 */
import { memo } from 'react';
import { StyleSheet } from 'react-native';
import Animated, { FadeInDown } from 'react-native-reanimated';
import { t } from '@/i18n/t';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { useArrival } from '@/sync/history/sentTokens';
import { FEW_TOKENS, type PendingTransaction } from '@/sync/transfers/pendingRecords';
import { ItemDivider } from '@/ui/components/ItemDivider';
import { NATIVE_DISPLAY_SYMBOL } from '@/ui/format/currency';
import { formatTime } from '@/ui/format/date';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { ExtraCurrencyLines, RowAmount, RowNote, RowWorth } from '@/ui/transfer/rowAmounts';
import { TransactionItemLayout } from '@/ui/transfer/TransactionItemLayout';
import { PartyAvatar } from '../../components/PartyAvatar';
import { partyOfPending, useCounterparty, usePartyService } from '../../data/counterparty';
import { labelOfParty, titleOfPending } from '../../data/titles';
import { usePendingAmounts } from '../../data/usePendingAmounts';
import { PendingTransactionAvatar } from './PendingTransactionAvatar';

/** "main" stands on a card, the others among the rows of a history. */
export type PendingViewType = 'main' | 'history' | 'jetton-history';

interface PendingTransactionViewProps {
  tx: PendingTransaction;
  /** In friendly form. */
  owner: string;
  /** Has no line below it. */
  last?: boolean;
  viewType?: PendingViewType;
  isLedger?: boolean;
}

/** A transfer that has been signed, and that the history doesn't show yet. */
export const PendingTransactionView = memo(function PendingTransactionView(props: PendingTransactionViewProps) {
  const { tx, owner, last, viewType = 'main', isLedger } = props;
  const { status, body } = tx;
  const theme = useTheme();
  const { navigatePendingTx } = useTypedNavigation();
  // Without a party the row is titled as a batch below, so all uses of party there allow for its
  // absence.
  const party = useCounterparty(partyOfPending(tx));
  const forced = usePartyService(party);

  const isOnCard = viewType === 'main';
  // Handed to the avatar's badge, which has to match the surface the row stands on.
  const background = isOnCard ? theme.surfaceOnBg : theme.backgroundPrimary;
  // Comes apart from the record's own status, so a record still marked 'pending' can be drawn as
  // failed.
  const { hasFailed, inPart } = useArrival(tx, owner);
  // Something went wrong, but not a plain failure: the title gets the warning colour. hasFailed is
  // tested first there, so with both set the title is red. Either one replaces the progress badge
  // with the plain avatar.
  const isSetback = status === 'timed-out' || !!inPart;
  // At most FEW_TOKENS tokens get a line, and "..." stands for the rest. Coins get a line when
  // they aren't zero and the transfer hasn't failed, or when there are no tokens, so that the row
  // has an amount in any case. One token and zero coins give just the token's line.
  const { tokens, coins } = usePendingAmounts(tx);
  const isBatch = body?.type === 'batch';
  const carried = body?.extraCurrency;
  // Built once and placed by kind: above the coins in a batch, below them in a single transfer.
  const currencies = carried ? <ExtraCurrencyLines carried={carried} owner={owner} sign="-" precision={3} /> : null;
  // Shown in one of two places: after the word for a batch, or in the time slot when the party has
  // no name. A named party's row shows no time.
  const time = formatTime(tx.time);
  const open = () => navigatePendingTx({ transaction: tx, isLedger });

  return (
    <Animated.View entering={FadeInDown}>
      <TransactionItemLayout
        avatar={
          isSetback || hasFailed ? (
            <PartyAvatar party={party} forced={forced} icProps={{ backgroundColor: background }} />
          ) : (
            <PendingTransactionAvatar party={party} forced={forced} background={background} status={status} />
          )
        }
        title={titleOfPending({ ...tx, hasFailed, inPart })}
        titleColor={hasFailed ? theme.accentRed : isSetback ? theme.warning : undefined}
        // Beside long amounts the time of a batch is cut, and not the word.
        subtitle={party ? labelOfParty(party) : `${t('tx.batch')}\u00a0• ${time}`}
        time={party && !party.name ? time : undefined}
        onPress={open}
        style={isOnCard && styles.onCard}
      >
        {tokens.slice(0, FEW_TOKENS).map(({ key, amount, ...token }) => (
          <RowAmount
            key={key}
            sign={hasFailed ? undefined : '-'}
            color={hasFailed ? theme.textSecondary : undefined}
            value={amount}
            precision={4}
            {...token}
          />
        ))}
        {tokens.length > FEW_TOKENS ? <RowNote text="..." color={theme.textPrimary} /> : null}
        {isBatch ? currencies : null}
        {(coins && !hasFailed) || tokens.length === 0 ? (
          <RowAmount sign="-" value={coins} precision={4} symbol={NATIVE_DISPLAY_SYMBOL} />
        ) : null}
        {isBatch ? null : currencies}
        {tokens.length === 0 ? <RowWorth sign="-" amount={coins} /> : null}
      </TransactionItemLayout>
      {last ? null : <ItemDivider marginVertical={0} />}
    </Animated.View>
  );
});

const styles = StyleSheet.create({
  onCard: { paddingHorizontal: 20, paddingVertical: 20 },
});
