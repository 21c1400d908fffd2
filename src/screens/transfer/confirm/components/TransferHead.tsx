/*
 * Draws the card at the top of a confirmation for one recipient: avatar, shown address with a
 * name, memo, and the amounts that leave. The gain's target goes through two hooks, one for what
 * is known of the recipient and one for the form of the address, while coins, token and extra
 * currencies become lines with a minus sign. The card holds no state of its own, so another gain
 * simply gives another card.
 */
import type { ReactNode } from 'react';
import { StyleSheet, Text } from 'react-native';
import { useNetwork } from '@/core/network';
import { t } from '@/i18n/t';
import { useForcedAvatarType } from '@/sync/parties/forcedAvatar';
import { useKnownWallets } from '@/sync/parties/knownWallets';
import type { Address } from '@/ton/address';
import { ellipsiseAddress } from '@/ui/addresses/ellipsiseAddress';
import { Avatar } from '@/ui/avatars/Avatar';
import { avatarColor } from '@/ui/avatars/avatarColors';
import { ForcedAvatar } from '@/ui/avatars/ForcedAvatar';
import { coinsText } from '@/ui/format/amountTexts';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';
import { TokenText, useExtraCurrencyLines } from '@/ui/transfer/amounts';
import { HEAD_AVATAR_SIZE, HeadAmount, HeadCard, HeadWorth } from '@/ui/transfer/HeadCard';
import { useIsSpamRecipient } from '@/ui/transfer/parties';
import type { Gain } from '../data/loadedTransfer';
import { MemoLine } from './notes';
import { useShownAddress, useTarget } from './useTarget';

interface TransferHeadProps {
  /**
   * Used only to work out the extra currency lines; the card itself doesn't say who pays.
   */
  sender: Address;
  gain: Gain;
  /** Below the amounts. */
  children?: ReactNode;
}

/** Who gets how much. */
export function TransferHead({ sender, gain, children }: TransferHeadProps) {
  // Zero coins are hidden only when a token leaves too. A token with 0n coins gives one amount
  // line, a token with 1n gives two, and 0n coins without a token still get their line.
  const { target, coins, token, extraCurrency } = gain;
  const theme = useTheme();
  const knownWallets = useKnownWallets(useNetwork().isTestnet);
  const { friendly, contact, own, isLedger, name } = useTarget(target);
  const shown = useShownAddress(target);
  // Spam outranks a service's picture: a marked address gets the plain avatar with its badge, even
  // if `service` was found. A service that isn't proven keeps its picture but loses the
  // verification icon.
  const isSpam = useIsSpamRecipient(target.address);
  const service = useForcedAvatarType({ address: friendly });
  const extras = useExtraCurrencyLines(extraCurrency, sender);

  return (
    <HeadCard
      level={1}
      avatar={
        service && !isSpam ? (
          <ForcedAvatar type={service.type} size={HEAD_AVATAR_SIZE} hideVerifIcon={!service.proven} />
        ) : (
          <Avatar
            id={friendly}
            address={friendly}
            size={HEAD_AVATAR_SIZE}
            theme={theme}
            hash={own.avatar}
            knownWallets={knownWallets}
            backgroundColor={avatarColor(friendly, own.color)}
            borderColor={theme.surfaceOnElevation}
            borderWidth={2}
            markContact={!!contact}
            isLedger={isLedger}
            spam={isSpam}
            showSpamBadge
          />
        )
      }
      title={t('common.send')}
      subtitle={
        <>
          <Text style={[Typography.regular17_24, styles.line, { color: theme.textSecondary }]}>
            {ellipsiseAddress(shown, { start: 4, end: 4 })}
            {name ? ` (${name})` : null}
          </Text>
          <MemoLine {...gain} />
        </>
      }
    >
      {token ? (
        <HeadAmount sign="-">
          <TokenText token={token} />
        </HeadAmount>
      ) : null}
      {token && !coins ? null : (
        <>
          <HeadAmount sign="-">{coinsText(coins)}</HeadAmount>
          <HeadWorth sign="-" amount={coins} />
        </>
      )}
      {extras.map(({ id, text }) => (
        <HeadAmount key={id} sign="-">
          {text}
        </HeadAmount>
      ))}
      {children}
    </HeadCard>
  );
}

const styles = StyleSheet.create({
  line: { alignSelf: 'stretch', textAlign: 'center' },
});
