/*
 * Shows one wallet's history of one jetton, pending and settled transfers in a single list. Owner
 * and jetton master pick the feed; the verdict on the jetton goes into each settled row and into
 * the sheet of a long press. `HistoryList` does the paging and the days, so what is settled here
 * is how an entry is drawn, what its presses open and what stands in for an empty history.
 */
import type { ReactElement } from 'react';
import { useNetwork } from '@/core/network';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { addressKey } from '@/sync/cache/addressKey';
import type { JettonItem } from '@/sync/history/mergeFeeds';
import type { JettonTransfer } from '@/sync/history/transactionRecords';
import { useUnifiedJettonTransactions } from '@/sync/history/useHistory';
import { useVerifyJetton } from '@/sync/jettons/known';
import type { JettonViewModel } from '@/sync/jettons/useJetton';
import type { Address } from '@/ton/address';
import { PendingTransactionView } from '../../pending/components/PendingTransactionView';
import { HistoryList } from './HistoryList';
import { JettonTransactionView } from './JettonTransactionView';
import { TransactionsEmptyState } from './TransactionsEmptyState';
import { useJettonTransactionActions } from './useTransactionActions';

interface JettonWalletTransactionsProps {
  /** The owner. */
  address: Address | string;
  jetton: JettonViewModel;
  /** The owner is an account of the hardware wallet. */
  ledger: boolean;
  header?: ReactElement;
}

/** What a wallet sent and received of one jetton. */
export function JettonWalletTransactions({ address, jetton, ledger, header }: JettonWalletTransactionsProps) {
  const network = useNetwork();
  const { navigateJettonTransaction } = useTypedNavigation();
  const { symbol, decimals, icon, name } = jetton;
  // From here on the three addresses are strings made for the current network. The feed, the rows
  // and the sheet get these, not the values from the props.
  const owner = addressKey(address, network);
  const master = addressKey(jetton.master, network);
  const wallet = addressKey(jetton.wallet, network);
  const feed = useUnifiedJettonTransactions(owner, master);
  const { isSCAM, verified } = useVerifyJetton({ ticker: symbol, name, master });
  const openSheet = useJettonTransactionActions({ owner, master, wallet, isVerified: verified }, ledger);
  const openPreview = (transaction: JettonTransfer) =>
    navigateJettonTransaction({ transaction, owner, master, wallet }, ledger);

  // `type` tells the two kinds of `item.data` apart, so it has to be checked before either view
  // gets the data.
  const renderRow = (item: JettonItem) =>
    item.type === 'pending' ? (
      <PendingTransactionView tx={item.data} owner={owner} isLedger={ledger} viewType="jetton-history" last />
    ) : (
      <JettonTransactionView
        tx={item.data}
        owner={owner}
        symbol={symbol}
        decimals={decimals}
        isScam={isSCAM}
        isVerified={verified}
        onPress={openPreview}
        onLongPress={openSheet}
      />
    );

  // The receive button of an empty history passes this on, so the receive screen learns which
  // jetton is meant.
  const asset = { address: master, content: { icon, name } };
  return (
    <HistoryList
      feed={feed}
      renderRow={renderRow}
      header={header}
      empty={<TransactionsEmptyState type={ledger ? 'ledger' : 'ton'} asset={asset} />}
      endDistance={1}
    />
  );
}
