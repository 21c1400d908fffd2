import { useNetwork } from '@/core/network';
import type { ForcedAvatarChoice } from '@/sync/parties/forcedAvatar';
import { useKnownWallets } from '@/sync/parties/knownWallets';
import { Avatar, type AvatarProps } from '@/ui/avatars/Avatar';
import { avatarColor } from '@/ui/avatars/avatarColors';
import { ForcedAvatar } from '@/ui/avatars/ForcedAvatar';
import { useTheme } from '@/ui/theme/ThemeProvider';
import type { Counterparty } from '../data/counterparty';

export const TRANSACTION_AVATAR_SIZE = 46;

export interface PartyAvatarProps extends Partial<Omit<AvatarProps, 'theme'>> {
  /** Null for a batch. */
  party: Counterparty | null;
  /** The service whose picture stands in place of the party's. */
  forced?: ForcedAvatarChoice | null;
}

/** The picture of whoever is at the other end of a transfer, with the badge that says what they are to the user. */
export function PartyAvatar({ party, forced, size = TRANSACTION_AVATAR_SIZE, ...props }: PartyAvatarProps) {
  const theme = useTheme();
  const knownWallets = useKnownWallets(useNetwork().isTestnet);
  const icProps = { isOwn: party?.isOwn, ...props.icProps };

  if (forced) {
    const hasBadge = icProps.isOwn || (forced.proven && !props.dontShowVerified);
    const ring = { borderColor: props.borderColor, borderWidth: props.borderWidth };
    return <ForcedAvatar type={forced.type} size={size} icProps={icProps} hideVerifIcon={!hasBadge} {...ring} />;
  }
  return (
    <Avatar
      id={party?.friendly ?? 'batch'}
      address={party?.claim ? undefined : party?.friendly}
      size={size}
      theme={theme}
      knownWallets={knownWallets}
      hash={party?.walletSettings?.avatar}
      backgroundColor={party ? party.avatarColor : avatarColor('batch')}
      borderWidth={0}
      markContact={!!party?.contact}
      isLedger={party?.isLedger}
      {...props}
      icProps={icProps}
    />
  );
}
