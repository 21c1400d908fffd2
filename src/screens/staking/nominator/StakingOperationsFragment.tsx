/*
 * Lists what an account has put into a pool and taken out of it. The all-time nominator info is
 * read by pool and owner, operationsOf turns it into rows, and these are wrapped in the feed shape
 * that the shared HistoryList takes. The rows come from a single answer, so the feed has no
 * further pages, and a refresh names the same query that filled the list.
 */
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useScreenAccount } from '@/core/appState/useScreenAccount';
import { useNetwork } from '@/core/network';
import { t } from '@/i18n/t';
import { fragment, useParams } from '@/navigation/fragment';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { refreshInUse } from '@/sync/cache/refreshInUse';
import { SheetHeader } from '@/ui/components/SheetHeader';
import { NATIVE_DISPLAY_SYMBOL } from '@/ui/format/currency';
import { formatTime } from '@/ui/format/date';
import { Icon } from '@/ui/icons/Icon';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { RowAmount, RowWorth } from '@/ui/transfer/rowAmounts';
import { TransactionItemLayout } from '@/ui/transfer/TransactionItemLayout';
import { HistoryList } from '../../history/list/components/HistoryList';
import { nominatorInfoQuery, useNominatorInfo } from '../data/nominatorInfo';
import { type Operation, operationsOf } from './data/operations';

/** An account's deposits into one nominator pool and its withdrawals, by day. */
export const StakingOperationsFragment = fragment(StakingOperations);

function StakingOperations() {
  const network = useNetwork();
  const { bottom } = useSafeAreaInsets();
  const { goBack } = useTypedNavigation();
  const { pool } = useParams<'StakingOperations'>();
  const owner = useScreenAccount()?.address;
  const { data } = useNominatorInfo(pool, owner, 'allTime');
  // Loading lasts until there is data, so a refresh with rows already on screen doesn't bring the
  // loading state back. An answer without operations ends it too and leaves the list to its empty
  // view.
  const feed = {
    transactions: operationsOf(data),
    pendingCount: 0,
    loading: !data,
    hasNext: false,
    // Has nothing to fetch, as hasNext is false: the 'allTime' period already spans the whole
    // history.
    next: () => {},
    // The key has to be built from the same pool, owner and period as the read above. With another
    // period the refresh would reach a query that this list doesn't show.
    refresh: () => refreshInUse(null, [nominatorInfoQuery(pool, owner, 'allTime', network).queryKey]),
  };
  return (
    <View style={[styles.screen, { paddingBottom: bottom }]}>
      <SheetHeader title={t('products.staking.analytics.operations')} onClosePressed={goBack} />
      <HistoryList feed={feed} renderRow={renderRow} empty={<View />} endDistance={0} />
    </View>
  );
}

/**
 * Stands outside the component so that the list is given the same function on each render.
 */
const renderRow = (op: Operation) => <StakingOperationComponent op={op} />;

function StakingOperationComponent({ op: { type, time, data } }: { op: Operation }) {
  const theme = useTheme();
  // Sign, colour and arrow follow the stake and not the wallet: a deposit is a green "+" although
  // the coins leave the wallet. Whatever isn't a deposit is drawn as a withdrawal.
  const isDeposit = type === 'deposit';
  const sign = isDeposit ? '+' : '-';
  const color = isDeposit ? theme.accentGreen : theme.textPrimary;
  return (
    <TransactionItemLayout
      avatar={
        <View style={[styles.circle, { backgroundColor: theme.surfaceOnElevation }]}>
          <Icon name={isDeposit ? 'arrowDown' : 'arrowUp'} color={color} />
        </View>
      }
      title={t(isDeposit ? 'products.staking.actions.top_up' : 'products.staking.actions.withdraw')}
      subtitle={formatTime(time)}
    >
      <RowAmount sign={sign} value={data.amount} precision={3} symbol={NATIVE_DISPLAY_SYMBOL} color={color} />
      <RowWorth sign={sign} amount={data.amount} />
    </TransactionItemLayout>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1 },
  circle: { width: 46, height: 46, borderRadius: 23, alignItems: 'center', justifyContent: 'center' },
});
