import { View } from 'react-native';
import { type ForcedAvatarChoice, useForcedAvatarType } from '@/sync/parties/forcedAvatar';
import { avatarColor } from '@/ui/avatars/avatarColors';
import { PendingIcon } from '@/ui/components/PendingIcon';
import { PartyAvatar, type PartyAvatarProps } from '../../components/PartyAvatar';

interface SolanaAvatarProps extends Omit<PartyAvatarProps, 'party' | 'forced' | 'address'> {
  address: string;
  /** In place of the service that the address belongs to. */
  forced?: ForcedAvatarChoice;
  /** Draws the badge of a transfer under way, in a ring of this colour. */
  pendingOn?: string;
}

/** The picture of a Solana address, or of the service behind it. */
export function SolanaAvatar({ address, forced, pendingOn, ...look }: SolanaAvatarProps) {
  const service = useForcedAvatarType({ address, contractInfo: null });
  return (
    <View>
      <PartyAvatar
        party={null}
        forced={forced ?? service}
        id={address}
        backgroundColor={avatarColor(address)}
        dontShowVerified={!!pendingOn}
        {...look}
      />
      {pendingOn ? <PendingIcon borderColor={pendingOn} /> : null}
    </View>
  );
}
