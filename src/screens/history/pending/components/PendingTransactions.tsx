/*
 * Shows the transfers under way of one wallet. The records are read under the wallet's key,
 * narrowed by view type and by the caller's filter, and passed to the list, which draws a row for
 * each. The caller can also follow changes to the records, and the list can be used alone by code
 * that has its own.
 */
import { useEffect, useEffectEvent } from 'react';
import type { StyleProp, ViewStyle } from 'react-native';
import { useSelectedAccount } from '@/core/appState/appStateAtom';
import { useNetwork } from '@/core/network';
import { addressKey } from '@/sync/cache/addressKey';
import type { PendingTransaction } from '@/sync/transfers/pendingRecords';
import { usePendingTransactions } from '@/sync/transfers/pendingTransfers';
import type { Address } from '@/ton/address';
import { PendingBlock, PendingGroup } from './PendingBlock';
import { PendingTransactionView, type PendingViewType } from './PendingTransactionView';

interface PendingTransactionsProps {
  /** The selected account's when absent. */
  address?: Address | string;
  isLedger?: boolean;
  viewType?: PendingViewType;
  filter?: (record: PendingTransaction) => boolean;
  /** Gets the records as they were before each change, and the last ones when the block goes. */
  onChange?: (records: PendingTransaction[]) => void;
  listStyle?: StyleProp<ViewStyle>;
}

/** A wallet's transfers that are under way, below their title. Nothing while there are none. */
export function PendingTransactions(props: PendingTransactionsProps) {
  const { address, isLedger, viewType = 'main', filter, onChange, listStyle } = props;
  const network = useNetwork();
  const selected = useSelectedAccount()?.address;
  // A given address wins over the selected account. This key picks the records and also keys the
  // block, so another wallet mounts a fresh one.
  const owner = addressKey(address ?? selected ?? '', network);
  const [records] = usePendingTransactions(owner, network.isTestnet);

  const tell = useEffectEvent((before: PendingTransaction[]) => onChange?.(before));
  // The cleanup holds the records of its own render, which is how the old list gets out: when [A,
  // B] becomes [B], onChange receives [A, B]. They are the unfiltered records. The effect event
  // calls the latest onChange without making it a dependency, so a new callback alone reports
  // nothing.
  useEffect(() => () => tell(records), [records]);

  // The card keeps records of any status, such as timed-out ones. Among history rows only
  // 'pending' ones stay.
  const shown = records.filter(
    (record) => (viewType === 'main' || record.status === 'pending') && (filter?.(record) ?? true),
  );
  return (
    // Another wallet's are gone at once.
    <PendingBlock key={owner}>
      {shown.length > 0 ? (
        <PendingTransactionsList txs={shown} owner={owner} isLedger={isLedger} viewType={viewType} style={listStyle} />
      ) : null}
    </PendingBlock>
  );
}

interface PendingTransactionsListProps extends Pick<PendingTransactionsProps, 'isLedger' | 'viewType'> {
  txs: readonly PendingTransaction[];
  /** In friendly form. */
  owner: string;
  style?: StyleProp<ViewStyle>;
}

export function PendingTransactionsList(props: PendingTransactionsListProps) {
  const { txs, owner, isLedger, viewType = 'main', style } = props;
  // Off the card each row counts as last, so none has a divider. On it, three rows get dividers
  // below the first and second.
  const isOnCard = viewType === 'main';
  return (
    <PendingGroup isOnCard={isOnCard} style={style}>
      {txs.map((tx, index) => (
        <PendingTransactionView
          key={`tx-${tx.id}-${viewType}`}
          tx={tx}
          owner={owner}
          isLedger={isLedger}
          viewType={viewType}
          last={!isOnCard || index === txs.length - 1}
        />
      ))}
    </PendingGroup>
  );
}
