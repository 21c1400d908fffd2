import { memo } from 'react';
import { StyleSheet } from 'react-native';
import Animated, { FadeInDown } from 'react-native-reanimated';
import { abs } from '@/core/money/amounts';
import { t } from '@/i18n/t';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import type { PendingTransaction } from '@/sync/transfers/pendingRecords';
import { ItemDivider } from '@/ui/components/ItemDivider';
import { NATIVE_DISPLAY_SYMBOL } from '@/ui/format/currency';
import { formatTime } from '@/ui/format/date';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { ExtraCurrencyLines, RowAmount, RowWorth } from '@/ui/transfer/rowAmounts';
import { TransactionItemLayout } from '@/ui/transfer/TransactionItemLayout';
import { PartyAvatar } from '../../components/PartyAvatar';
import { partyOfPending, useCounterparty, usePartyService } from '../../data/counterparty';
import { labelOfParty, titleOfPending } from '../../data/titles';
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
  const party = useCounterparty(partyOfPending(tx));
  const forced = usePartyService(party);

  const isOnCard = viewType === 'main';
  const background = isOnCard ? theme.surfaceOnBg : theme.backgroundPrimary;
  const timedOut = status === 'timed-out';
  const token = body?.type === 'token' ? body : null;
  const carried = body?.type === 'batch' ? undefined : body?.extraCurrency;
  const open = () => navigatePendingTx({ transaction: tx, isLedger });

  return (
    <Animated.View entering={FadeInDown}>
      <TransactionItemLayout
        avatar={
          timedOut ? (
            <PartyAvatar party={party} forced={forced} icProps={{ backgroundColor: background }} />
          ) : (
            <PendingTransactionAvatar party={party} forced={forced} background={background} status={status} />
          )
        }
        title={titleOfPending(tx)}
        titleColor={timedOut ? theme.warning : undefined}
        subtitle={party ? labelOfParty(party) : t('tx.batch')}
        time={party?.name ? undefined : formatTime(tx.time)}
        onPress={open}
        style={isOnCard && styles.onCard}
      >
        <RowAmount
          sign="-"
          value={token ? token.amount : abs(tx.amount)}
          decimals={token?.jetton.decimals}
          precision={4}
          symbol={token ? token.jetton.symbol : NATIVE_DISPLAY_SYMBOL}
        />
        {token?.coins ? <RowAmount sign="-" value={token.coins} precision={4} symbol={NATIVE_DISPLAY_SYMBOL} /> : null}
        {carried ? <ExtraCurrencyLines carried={carried} owner={owner} sign="-" precision={3} /> : null}
        {token ? null : <RowWorth sign="-" amount={abs(tx.amount)} />}
      </TransactionItemLayout>
      {last ? null : <ItemDivider marginVertical={0} />}
    </Animated.View>
  );
});

const styles = StyleSheet.create({
  onCard: { paddingHorizontal: 20, paddingVertical: 20 },
});
