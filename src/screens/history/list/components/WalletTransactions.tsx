import type { ReactElement } from 'react';
import { useCurrentAddress } from '@/core/appState/currentAddress';
import { useNetwork } from '@/core/network';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { addressKey } from '@/sync/cache/addressKey';
import { isUSDCTransaction } from '@/sync/history/feeds';
import type { TonTransaction } from '@/sync/history/formatTransactions';
import type { AccountItem } from '@/sync/history/mergeFeeds';
import { type Feed, useUnifiedTransactions, useUnifiedTransactionsV3 } from '@/sync/history/useHistory';
import type { Address } from '@/ton/address';
import { UnifiedSolanaTransactionView } from '../../../solana/components/UnifiedSolanaTransactionView';
import { PendingTransactionView } from '../../pending/components/PendingTransactionView';
import { HistoryList } from './HistoryList';
import { TransactionsEmptyState } from './TransactionsEmptyState';
import { TransactionView } from './TransactionView';
import { useTonTransactionActions } from './useTransactionActions';

interface WalletTransactionsProps {
  address: Address;
  /** It is an account of the hardware wallet. */
  ledger: boolean;
  header?: ReactElement;
  isWalletTab?: boolean;
}

/** The TON history of a wallet. */
export function WalletTransactions(props: WalletTransactionsProps) {
  return <AccountList {...props} feed={useUnifiedTransactions(props.address)} endDistance={0.2} />;
}

/** The history of the selected wallet on both chains. */
export function TransactionsHistory(props: WalletTransactionsProps) {
  const { solanaAddress } = useCurrentAddress();
  return <AccountList {...props} feed={useUnifiedTransactionsV3()} solanaOwner={solanaAddress} endDistance={0.5} />;
}

interface AccountListProps extends WalletTransactionsProps {
  feed: Feed<AccountItem>;
  solanaOwner?: string;
  endDistance: number;
}

function AccountList({ address, ledger, header, isWalletTab, feed, solanaOwner = '', endDistance }: AccountListProps) {
  const owner = addressKey(address, useNetwork());
  const { navigateTonTransaction } = useTypedNavigation();
  const openSheet = useTonTransactionActions(owner, ledger);
  const openPreview = (tx: TonTransaction) => navigateTonTransaction(tx, ledger);

  const renderRow = (item: AccountItem) => {
    if (item.network === 'solana') {
      const token = item.type === 'blockchain' && isUSDCTransaction(item.data) ? item.data.tokenTransfers[0] : null;
      return (
        <UnifiedSolanaTransactionView
          item={item}
          owner={solanaOwner}
          asset={token ? { mint: token.mint } : undefined}
        />
      );
    }
    if (item.type === 'pending') {
      return <PendingTransactionView tx={item.data} owner={owner} isLedger={ledger} viewType="history" last />;
    }
    return <TransactionView tx={item.data} owner={owner} onPress={openPreview} onLongPress={openSheet} />;
  };

  return (
    <HistoryList
      key={owner}
      feed={feed}
      renderRow={renderRow}
      header={header}
      empty={<TransactionsEmptyState type={ledger ? 'ledger' : 'ton'} isWalletTab={isWalletTab} />}
      endDistance={endDistance}
      followsPending
    />
  );
}
