import { useState } from 'react';
import { t } from '@/i18n/t';
import { closeWhenOnTop } from '@/navigation/closeWhenOnTop';
import { fragment, useParams } from '@/navigation/fragment';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { useContact } from '@/sync/parties/useContacts';
import { SettingsScreen } from '@/ui/components/SettingsScreen';
import { ContactEdit } from './components/ContactEdit';
import { ContactView } from './components/ContactView';

/** One contact. For a stranger's address it begins with the form that makes one. */
export const ContactFragment = fragment(ContactScreen);

function ContactScreen() {
  const { address } = useParams<'Contact'>();
  return (
    <SettingsScreen title={t('contacts.title')}>
      {/* A route on top gets new parameters instead of a second screen. What was typed belongs to the old address. */}
      <Contact key={address} address={address} />
    </SettingsScreen>
  );
}

function Contact({ address }: { address: string }) {
  const { base } = useTypedNavigation();
  const contact = useContact(address);
  // The empty form is "untouched" until somebody types: the address book may still be on its way.
  const [mode, setMode] = useState<'view' | 'edit' | 'untouched'>('untouched');
  if (mode === 'untouched' && contact) setMode('view');

  if (mode === 'view') return <ContactView address={address} onEdit={() => setMode('edit')} />;
  return (
    <ContactEdit
      address={address}
      onTyped={() => setMode('edit')}
      onSaved={() => setMode('view')}
      onDeleted={() => closeWhenOnTop(base)}
    />
  );
}
