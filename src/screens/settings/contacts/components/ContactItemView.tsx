/*
 * Turns a key of the address book into a row: it parses the key, looks up the contact and the spam
 * mark, and leaves the drawing to `PartyRow`.
 */
import { memo } from 'react';
import { fullName } from '@/sync/parties/contactSearch';
import { useContact, useDenyAddress } from '@/sync/parties/useContacts';
import { useShownAddress } from '@/sync/parties/useShownAddress';
import { parseAddress } from '@/ton/address';
import { ellipsiseAddress } from '@/ui/addresses/ellipsiseAddress';
import { PartyRow } from './PartyRow';

interface ContactItemViewProps {
  /** A key of the address book. One that is no address is drawn as it is. */
  addressFriendly: string;
  onPress: (addressFriendly: string) => void;
}

export const ContactItemView = memo(function ContactItemView({ addressFriendly, onPress }: ContactItemViewProps) {
  const address = parseAddress(addressFriendly) ?? undefined;
  // A key that doesn't parse passes undefined to the hook instead of itself.
  const contact = useContact(address && addressFriendly);
  const isSpam = useDenyAddress(address);
  const short = ellipsiseAddress(useShownAddress(address), { start: 4, end: 4 }) || addressFriendly;
  // With a name, the short address moves to the second line. Without one it is the title, and
  // there is no second line.
  return (
    <PartyRow
      address={address}
      title={contact?.name ? fullName(contact) : short}
      subtitle={contact?.name ? short : undefined}
      isSpam={isSpam}
      onPress={() => onPress(addressFriendly)}
    />
  );
});
