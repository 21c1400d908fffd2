import { View } from 'react-native';
import type { PendingTransactionStatus } from '@/sync/transfers/pendingRecords';
import { PartyAvatar, type PartyAvatarProps } from '../../components/PartyAvatar';
import { ProgressBadge } from '../../components/ProgressBadge';

interface PendingTransactionAvatarProps extends Pick<PartyAvatarProps, 'party' | 'forced'> {
  /** Of what it stands on. */
  background: string;
  status?: PendingTransactionStatus;
}

/** The recipient of a transfer, with the badge that says how far it is. */
export function PendingTransactionAvatar(props: PendingTransactionAvatarProps) {
  const { party, forced, background, status = 'pending' } = props;
  return (
    <View>
      <PartyAvatar party={party} forced={forced} markContact={false} dontShowVerified icProps={{ isOwn: false }} />
      <ProgressBadge status={status} background={background} />
    </View>
  );
}
