/*
 * Shows a wallet's history in two ways that share one list: TON alone for a given address, or TON
 * and Solana together for the selected wallet. Each way picks its feed and how early the next page
 * is asked for, and the shared part chooses a view for each entry by chain and state. Presses on
 * settled TON rows open the preview or the sheet from here; the other views get no handlers.
 */
import type { ReactElement } from 'react';
import { useScreenAccount } from '@/core/appState/useScreenAccount';
import { useNetwork } from '@/core/network';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { addressKey } from '@/sync/cache/addressKey';
import type { TonTransaction } from '@/sync/history/formatTransactions';
import type { AccountItem } from '@/sync/history/mergeFeeds';
import { movementsOf } from '@/sync/history/solanaMovements';
import { type Feed, useUnifiedTransactions, useUnifiedTransactionsV3 } from '@/sync/history/useHistory';
import type { Address } from '@/ton/address';
import { PendingTransactionView } from '../../pending/components/PendingTransactionView';
import { UnifiedSolanaTransactionView } from '../../solana/components/UnifiedSolanaTransactionView';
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
  const solanaAddress = useScreenAccount()?.solanaAddress ?? '';
  // Takes no address: which wallet it is about is settled inside, while `address` still gives the
  // owner for the TON rows.
  const feed = useUnifiedTransactionsV3();
  // A Solana transaction without a row would leave the title of its day standing alone.
  const transactions = feed.transactions.filter(
    ({ network, type, data }) =>
      network === 'ton' || type === 'pending' || movementsOf(data, solanaAddress, 'joint').length > 0,
  );
  // `hasNext` and `next` stay those of the whole feed. If a page is filtered down to nothing, the
  // list sees no entries but more to come, and asks for the next one.
  return <AccountList {...props} feed={{ ...feed, transactions }} solanaOwner={solanaAddress} endDistance={0.5} />;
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
    // The chain is checked before the state, since the Solana view takes pending and settled
    // entries alike and the views below are for TON.
    if (item.network === 'solana') {
      return <UnifiedSolanaTransactionView item={item} owner={solanaOwner} type="joint" />;
    }
    if (item.type === 'pending') {
      return <PendingTransactionView tx={item.data} owner={owner} isLedger={ledger} viewType="history" last />;
    }
    return <TransactionView tx={item.data} owner={owner} onPress={openPreview} onLongPress={openSheet} />;
  };

  // With the owner as key another wallet gets a new list, at its top and without what the old one
  // remembered.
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
