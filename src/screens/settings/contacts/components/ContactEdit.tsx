/*
 * Holds a draft that is taken from the stored contact when the form mounts and from then on
 * changes only by typing. Saving and deleting go through `useContactChanges`, and the parent hears
 * of them only when they succeed, so after a failure the form stays with its draft. The stored
 * contact is still read on each render, to decide which buttons make sense.
 */
import { memo, useState } from 'react';
import { Text } from 'react-native';
import { t } from '@/i18n/t';
import { useContact } from '@/sync/parties/useContacts';
import { useShownAddress } from '@/sync/parties/useShownAddress';
import { parseFriendlyAddress } from '@/ton/address';
import { ellipsiseAddress } from '@/ui/addresses/ellipsiseAddress';
import { Card } from '@/ui/components/Card';
import { RoundButton } from '@/ui/components/RoundButton';
import { Buttons } from '@/ui/components/SettingsScreen';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';
import { type ContactDraft, draftOf, isChanged } from '../data/contactDraft';
import { useContactChanges } from '../data/useContactChanges';
import { ContactForm } from './ContactForm';

interface ContactEditProps {
  /** In friendly form. It need not be a contact yet. */
  address: string;
  /**
   * Called on each change, not just the first. `ContactFragment` then stops waiting for the
   * address book, which would otherwise swap the form for the view when the contact arrives.
   */
  onTyped: () => void;
  onSaved: () => void;
  onDeleted: () => void;
}

/** Changes, makes or deletes the contact of an address. It begins with what is stored, and follows no later change. */
export const ContactEdit = memo(function ContactEdit({ address, onTyped, onSaved, onDeleted }: ContactEditProps) {
  const theme = useTheme();
  const parsed = parseFriendlyAddress(address)?.address;
  const shown = useShownAddress(parsed);
  const stored = useContact(address);
  // Fixed at mount, as there is no setter. A contact that appears while the form is open doesn't
  // alter it, so `save` still learns what the user started from.
  const [beganEmpty] = useState(stored === null);
  const [draft, setDraft] = useState(() => draftOf(stored));
  const changes = useContactChanges(address);

  // The draft and the parent's mode change in the same event, so what was just typed is not lost
  // to a change of view.
  const change = (next: ContactDraft) => {
    setDraft(next);
    onTyped();
  };
  const save = async () => {
    if (await changes.save(draft, { beganEmpty })) onSaved();
  };
  // The parent leaves the screen in `onDeleted`, so it must not be called for a deletion that
  // didn't happen.
  const remove = async () => {
    if (await changes.remove()) onDeleted();
  };
  const addressCard = (
    <Card>
      <Text style={[Typography.regular13_18, { color: theme.textSecondary }]}>{t('common.walletAddress')}</Text>
      <Text style={[Typography.regular17_24, { color: theme.textSecondary }]}>
        {ellipsiseAddress(shown, { start: 6, end: 6 })}
      </Text>
    </Card>
  );
  // Saving needs a valid address, a name and a difference from what is stored now, not from what
  // was stored at the start. Typing a letter and removing it again disables the button once more.
  // The delete button is missing only where there was no contact at the start and there is none
  // now.
  return (
    <>
      <ContactForm
        address={parsed}
        nameLabel={t('contacts.name')}
        draft={draft}
        onChange={change}
        addressCard={addressCard}
      />
      <Buttons>
        <RoundButton
          title={t('contacts.save')}
          disabled={!parsed || draft.name === '' || !isChanged(draft, stored)}
          action={save}
        />
        {/* While a contact is being deleted, its button stays where it is. */}
        {beganEmpty && !stored ? null : (
          <RoundButton title={t('contacts.delete')} display="danger_zone" action={remove} />
        )}
      </Buttons>
    </>
  );
});
