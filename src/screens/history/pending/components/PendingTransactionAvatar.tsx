import { View } from 'react-native';
import { PendingIcon } from '@/ui/components/PendingIcon';
import { PartyAvatar, type PartyAvatarProps } from '../../components/PartyAvatar';

interface PendingTransactionAvatarProps extends Pick<PartyAvatarProps, 'party' | 'forced'> {
  /** Of what it stands on. */
  background: string;
  /** The transfer has been sent. */
  verified?: boolean;
}

/** The recipient of a transfer, with the badge that says how far it is. */
export function PendingTransactionAvatar({ party, forced, background, verified }: PendingTransactionAvatarProps) {
  return (
    <View>
      <PartyAvatar
        party={party}
        forced={forced}
        markContact={false}
        verified={verified}
        dontShowVerified={!verified}
        icProps={{ isOwn: false, backgroundColor: background }}
      />
      {verified ? null : <PendingIcon borderColor={background} />}
    </View>
  );
}
