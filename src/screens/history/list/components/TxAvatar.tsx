/*
 * Chooses the avatar by state: a pending entry gets the pending avatar, which isn't told about
 * spam, and any other the usual one with a small badge in the primary background colour.
 */
import { useTheme } from '@/ui/theme/ThemeProvider';
import { PartyAvatar, type PartyAvatarProps } from '../../components/PartyAvatar';
import { PendingTransactionAvatar } from '../../pending/components/PendingTransactionAvatar';

type TxAvatarProps = Pick<PartyAvatarProps, 'party' | 'forced' | 'spam'> & { isPending?: boolean };

/** The avatar of a row of the history. */
export function TxAvatar({ party, forced, spam, isPending }: TxAvatarProps) {
  const background = useTheme().backgroundPrimary;
  if (isPending) return <PendingTransactionAvatar party={party} forced={forced} background={background} />;
  const badge = { backgroundColor: background, size: 18, borderWidth: 2 };
  return <PartyAvatar party={party} forced={forced} spam={spam} icProps={badge} />;
}
