/*
 * Draws a pending Solana transaction as a row, on home's card or in a history, and opens its
 * preview when pressed. The record is either a single transfer or a list of instructions, and the
 * two fill the same layout differently: a transfer shows its recipient and amount, instructions
 * show a line of title each. Progress appears as a badge on the avatar and in the title's colour.
 */
import { StyleSheet, Text } from 'react-native';
import Animated, { FadeInDown } from 'react-native-reanimated';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { shortenAddress } from '@/solana/address';
import { useCardService } from '@/sync/parties/forcedAvatar';
import { isSolanaImitation } from '@/sync/solana/tokenDisplay';
import type { PendingSolanaTransaction } from '@/sync/transfers/pendingRecords';
import { formatTime } from '@/ui/format/date';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';
import { RowAmount } from '@/ui/transfer/rowAmounts';
import { TransactionItemLayout } from '@/ui/transfer/TransactionItemLayout';
import { instructionTitle } from '../../../transfer/solana/data/instructionTitle';
import { titleOfPending } from '../../data/titles';
import { SolanaAvatar } from './SolanaAvatar';

interface PendingSolanaTransactionViewProps {
  transaction: PendingSolanaTransaction;
  /**
   * Not shown in the row, only handed on to the preview, which needs it to find the record again.
   */
  owner: string;
  /** On home's card, not among the rows of a history. */
  isOnCard?: boolean;
}

/** A Solana transaction that has been signed, and that the history doesn't show yet. */
export function PendingSolanaTransactionView({ transaction, owner, isOnCard }: PendingSolanaTransactionViewProps) {
  const { status, hasFailed, time } = transaction;
  const theme = useTheme();
  const { navigatePendingSolanaTransaction } = useTypedNavigation();
  // Just one of `tx` and `instructions` is filled, by the record's type. The other is null or an
  // empty list, so the layout below can ask for both without looking at the type again.
  const tx = transaction.type === 'tx' ? transaction.tx : null;
  const instructions = transaction.type === 'instructions' ? transaction.instructions : [];
  // The badge on the avatar is given the colour behind the row, which differs between home's card
  // and a history.
  const background = isOnCard ? theme.surfaceOnBg : theme.backgroundPrimary;
  // Colours the title only once the status is 'timed-out': red if the transaction is also marked
  // as failed, the warning colour if not. With any other status the title keeps its default.
  const alarm = hasFailed ? theme.accentRed : theme.warning;

  // The avatar stands for the recipient of a transfer, or else for the first account of the first
  // instruction, and each step to it may be missing. A transfer has its recipient as subtitle and
  // the time in its own place, while instructions have no single recipient, so the time moves into
  // the subtitle. A failed transfer loses its minus sign and turns grey, as the amount shouldn't
  // read as spent. The entering animation plays on mount, so a list needs stable keys lest it
  // replay.
  return (
    <Animated.View entering={FadeInDown}>
      <TransactionItemLayout
        avatar={
          <SolanaAvatar
            address={tx?.target ?? instructions[0]?.accounts?.[0]?.pubkey ?? ''}
            forced={useCardService(instructions)}
            progress={{ status, background }}
          />
        }
        title={titleOfPending(transaction)}
        titleColor={status === 'timed-out' ? alarm : undefined}
        subtitle={tx ? shortenAddress(tx.target) : formatTime(time)}
        time={tx ? formatTime(time) : undefined}
        onPress={() => navigatePendingSolanaTransaction({ owner, transaction })}
        style={isOnCard && styles.onCard}
      >
        {tx ? (
          <RowAmount
            sign={hasFailed ? undefined : '-'}
            color={hasFailed ? theme.textSecondary : undefined}
            value={tx.amount}
            decimals={tx.token?.decimals}
            precision={2}
            symbol={tx.token ? tx.token.symbol : 'SOL'}
            isScam={!!tx.token && isSolanaImitation(tx.token.mint, tx.token.symbol)}
          />
        ) : null}
        {instructions.map((instruction, position) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: their order never changes
          <Text key={position} numberOfLines={1} style={[Typography.regular15_20, { color: theme.textPrimary }]}>
            {instructionTitle(instruction)}
          </Text>
        ))}
      </TransactionItemLayout>
    </Animated.View>
  );
}

const styles = StyleSheet.create({ onCard: { paddingHorizontal: 20, paddingVertical: 20 } });
