/*
 * Draws one Solana history item. A pending item goes whole to its own view, while any other is
 * split by movementsOf into the movements that concern the owner under the given type, and each
 * becomes a pressable row. The rows of one item share its transaction, from which they take the
 * time, the failure and the list of impostors; amount, mint and the other party come from the
 * movement.
 */
import { memo } from 'react';
import { View } from 'react-native';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { shortenAddress } from '@/solana/address';
import type { SolanaItem } from '@/sync/history/mergeFeeds';
import { type Movement, type MovementType, movementsOf } from '@/sync/history/solanaMovements';
import type { SolanaTransaction } from '@/sync/history/transactionRecords';
import { isSolanaImitation, useTokenSymbol } from '@/sync/solana/tokenDisplay';
import { formatTime } from '@/ui/format/date';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { RowAmount } from '@/ui/transfer/rowAmounts';
import { TransactionItemLayout } from '@/ui/transfer/TransactionItemLayout';
import { titleOfMovement } from '../data/movements';
import { PendingSolanaTransactionView } from './PendingSolanaTransactionView';
import { SolanaAvatar } from './SolanaAvatar';

interface UnifiedSolanaTransactionViewProps {
  item: SolanaItem;
  owner: string;
  type: MovementType;
}

/** A Solana transaction in a history: a row for each movement that the owner takes part in. */
export const UnifiedSolanaTransactionView = memo(function UnifiedSolanaTransactionView(
  props: UnifiedSolanaTransactionViewProps,
) {
  const { item, owner, type } = props;
  if (item.type === 'pending') return <PendingSolanaTransactionView transaction={item.data} owner={owner} />;
  // Where movementsOf finds nothing for this owner and type, the View stays empty and no row is
  // drawn.
  return (
    <View>
      {movementsOf(item.data, owner, type).map((movement, position) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: the list recycles its rows, and a movement has no id
        <MovementRow key={position} movement={movement} transaction={item.data} owner={owner} />
      ))}
    </View>
  );
});

interface MovementRowProps {
  movement: Movement;
  transaction: SolanaTransaction;
  owner: string;
}

function MovementRow({ movement, transaction, owner }: MovementRowProps) {
  const { transfer, kind, address, amount, mint } = movement;
  const theme = useTheme();
  const { navigateSolanaTransaction } = useTypedNavigation();
  const symbol = useTokenSymbol(owner, mint);
  // A failed transaction moved nothing, so its title turns red and its amount is grey and carries
  // no sign.
  const hasFailed = transaction.transactionError !== null;
  // The list of impostors is optional, so this can be undefined, which counts as no spam below.
  const spam = transaction.impostors?.includes(address);
  // Green is kept for money that came in from a party not marked as spam. Undefined leaves the
  // colour to RowAmount, and a failed transaction doesn't use this value at all.
  const color = kind === 'in' && !spam ? theme.accentGreen : undefined;
  return (
    <TransactionItemLayout
      avatar={<SolanaAvatar address={address} spam={spam} />}
      title={titleOfMovement(movement, transaction)}
      titleColor={hasFailed ? theme.accentRed : undefined}
      spam={spam}
      subtitle={shortenAddress(address)}
      time={formatTime(transaction.timestamp)}
      onPress={() => navigateSolanaTransaction({ owner, transaction, transfer })}
    >
      <RowAmount
        {...(hasFailed ? { color: theme.textSecondary } : { sign: kind === 'in' ? '+' : '-', color })}
        value={amount}
        precision={2}
        symbol={symbol}
        isScam={isSolanaImitation(mint, symbol)}
      />
    </TransactionItemLayout>
  );
}
