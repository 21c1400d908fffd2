import { View } from 'react-native';
import { type ForcedAvatarChoice, useForcedAvatarType } from '@/sync/parties/forcedAvatar';
import type { PendingTransactionStatus } from '@/sync/transfers/pendingRecords';
import { avatarColor } from '@/ui/avatars/avatarColors';
import { PartyAvatar, type PartyAvatarProps } from '../../components/PartyAvatar';
import { ProgressBadge } from '../../components/ProgressBadge';

interface SolanaAvatarProps extends Omit<PartyAvatarProps, 'party' | 'forced' | 'address'> {
  address: string;
  /** In place of the service that the address belongs to. */
  forced?: ForcedAvatarChoice;
  /** Of a transfer that the history doesn't show yet, with the colour that its avatar stands on. */
  progress?: { status: PendingTransactionStatus; background: string };
}

/** The picture of a Solana address, or of the service behind it. */
export function SolanaAvatar({ address, forced, progress, ...look }: SolanaAvatarProps) {
  const service = useForcedAvatarType({ address, contractInfo: null });
  return (
    <View>
      <PartyAvatar
        party={null}
        forced={forced ?? service}
        id={address}
        backgroundColor={avatarColor(address)}
        dontShowVerified={!!progress}
        {...look}
      />
      {progress ? <ProgressBadge {...progress} /> : null}
    </View>
  );
}
