/*
 * Shows the history of the account on screen under the tab's header. Until there is an account, a
 * loading indicator takes the place of the list.
 */
import { StyleSheet, View } from 'react-native';
import { useScreenAccount } from '@/core/appState/useScreenAccount';
import { t } from '@/i18n/t';
import { fragment } from '@/navigation/fragment';
import { LoadingIndicator } from '@/ui/components/LoadingIndicator';
import { TabHeader } from '@/ui/components/TabHeader';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { TransactionsHistory, WalletTransactions } from './components/WalletTransactions';

/** The history tab. */
export const TransactionsFragment = fragment(Transactions);

function Transactions() {
  const theme = useTheme();
  const account = useScreenAccount();

  // A Ledger account gets `WalletTransactions` directly. Without an account the choice falls on
  // `TransactionsHistory`, but the condition below keeps it from being rendered.
  const List = account?.isLedger ? WalletTransactions : TransactionsHistory;
  return (
    <View style={[styles.screen, { backgroundColor: theme.backgroundPrimary }]}>
      <TabHeader title={t('transactions.history')} />
      {account ? (
        <List address={account.address} ledger={account.isLedger} isWalletTab />
      ) : (
        <LoadingIndicator style={styles.waiting} />
      )}
    </View>
  );
}

/**
 * `waiting` fills what the header leaves, which centres the indicator in that space.
 */
const styles = StyleSheet.create({
  screen: { flex: 1 },
  waiting: { flex: 1, alignItems: 'center', justifyContent: 'center' },
});
