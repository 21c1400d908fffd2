/*
 * Draws one parsed instruction as a card with its title, party and amount, then rows with the full
 * addresses and, if there are any, its limits. `useSolanaTransferInstruction` reads the fields,
 * some of them later than the first render, and once `isRead` is true the parent is told through
 * `onShown`. `TransferInstructions` counts these calls and keeps Confirm waiting until each card
 * has made its own.
 */
import { useEffect, useEffectEvent } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { t } from '@/i18n/t';
import type { ParsedSolanaInstruction } from '@/solana/instructions/parseInstructions';
import { useIsImpostor } from '@/sync/history/useIsImpostor';
import { useCardService } from '@/sync/parties/forcedAvatar';
import { AddressInputAvatar } from '@/ui/addresses/AddressInputAvatar';
import { SolanaWalletAddress } from '@/ui/addresses/SolanaWalletAddress';
import { avatarColor } from '@/ui/avatars/avatarColors';
import { AnimatedSkeleton } from '@/ui/components/AnimatedSkeleton';
import { PriceComponent } from '@/ui/format/PriceComponent';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';
import { HEAD_AVATAR_SIZE, HeadAmount, HeadCard } from '@/ui/transfer/HeadCard';
import { LimitsCard } from '@/ui/transfer/LimitsCard';
import { CommentRow, Rows } from '@/ui/transfer/rows';
import { instructionTitle } from '../data/instructionTitle';
import { useSolanaTransferInstruction } from '../data/useSolanaTransferInstruction';

interface TransferInstructionViewProps {
  instruction: ParsedSolanaInstruction;
  /** Whose holdings name the token. */
  owner: string;
  /** Its amounts have been read, and whose account is paid. */
  onShown?(): void;
}

/** One instruction of a Solana transaction: what it does, with how much, and between which accounts. */
export function TransferInstructionView({ instruction, owner, onShown }: TransferInstructionViewProps) {
  const theme = useTheme();
  const { program, programId } = instruction;
  const fields = useSolanaTransferInstruction(instruction, owner);
  const { from, to, holder, amount, isScam, worth, limits, textOf, isRead } = fields;
  // The parent passes a new function on each render. As an effect event it is called in its latest
  // form without being a dependency, so the effect runs again only when `isRead` changes.
  const tellShown = useEffectEvent(() => onShown?.());
  useEffect(() => {
    if (isRead) tellShown();
  }, [isRead]);
  const secondary = [Typography.regular17_24, { color: theme.textSecondary }];
  const title = instructionTitle(instruction);
  const isImpostor = useIsImpostor();
  // Without a recipient there is no address to colour the avatar by. The holder is checked as well
  // as the recipient, so an impostor that owns the paid account is marked too.
  const avatar = (
    <AddressInputAvatar
      size={HEAD_AVATAR_SIZE}
      theme={theme}
      friendly={to ?? undefined}
      avatarColor={to ? avatarColor(to) : undefined}
      forceAvatar={useCardService([instruction])}
      disableFade
      isSpam={[to, holder].some((address) => !!address && isImpostor(address))}
    />
  );
  // Only these two names stand in for an address. Any other program without a recipient is shown
  // by its whole `programId`, while a recipient is cut to 4 characters at each end.
  const isNamed = program === 'System Program' || program === 'Token Program';
  /** Without a recipient, whose instruction it is. */
  const party =
    !to && isNamed ? (
      <Text style={secondary}>{program}</Text>
    ) : (
      <SolanaWalletAddress
        address={to ?? programId}
        ellipsize={to ? { start: 4, end: 4 } : undefined}
        textStyle={secondary}
        disableContextMenu
        copyOnPress
        copyToastProps={{ marginBottom: 70 }}
      />
    );

  // An undefined `amount` is still being read and gets the skeleton; null means that there is
  // none, and draws nothing. The recipient's row appears only beside a sender or a holder, as the
  // card already names it.
  return (
    <View role="group" aria-label={title} style={styles.cards}>
      <HeadCard avatar={avatar} title={title} subtitle={party}>
        {amount ? <HeadAmount isScam={isScam}>{amount}</HeadAmount> : null}
        {amount === undefined ? <AnimatedSkeleton width={140} height={32} style={styles.unread} /> : null}
        {worth ? <PriceComponent {...worth} theme={theme} style={styles.worth} textStyle={secondary} /> : null}
      </HeadCard>
      {from || holder ? (
        <Rows>
          {from ? <CommentRow label={t('common.from')} text={from} /> : null}
          {to ? <CommentRow label={t('common.to')} text={to} /> : null}
          {holder ? <CommentRow label={t('wallet.owner')} text={holder} /> : null}
        </Rows>
      ) : null}
      {limits ? <LimitsCard textOf={(name) => (limits[name] ? textOf(limits[name]) : null)} /> : null}
    </View>
  );
}

const styles = StyleSheet.create({
  cards: { gap: 16 },
  unread: { alignSelf: 'center' },
  worth: { alignSelf: 'center', height: 'auto', paddingVertical: 0, backgroundColor: 'transparent' },
});
