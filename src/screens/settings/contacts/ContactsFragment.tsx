/*
 * Reads the contacts, narrows them by the search text and shows one of three bodies: the matching
 * rows, a note that nothing matched, or the introduction with recent counterparties. The same
 * screen serves for browsing and for picking, and the `callback` parameter decides which. With it,
 * a pressed row is reported to the caller and the button for adding is left out. Without it, the
 * row opens its contact.
 */
import { useState } from 'react';
import { Text, View } from 'react-native';
import { t } from '@/i18n/t';
import { fragment, useParams } from '@/navigation/fragment';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { contactEntries, searchContacts } from '@/sync/parties/contactSearch';
import { useContacts } from '@/sync/parties/useContacts';
import { parseAddress } from '@/ton/address';
import { RoundButton } from '@/ui/components/RoundButton';
import { Buttons, Content, SettingsScreen } from '@/ui/components/SettingsScreen';
import { centredText } from '@/ui/theme/centredText';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';
import { EmptyBook } from '../components/EmptyBook';
import { ContactList } from './components/ContactList';
import { ContactTransactionView } from './components/ContactTransactionView';
import { SearchHeader } from './components/SearchHeader';
import { useRecentCounterparties } from './data/useRecentCounterparties';

/** The selected wallet's contacts, to look through or to pick one. */
export const ContactsFragment = fragment(ContactsScreen);

function ContactsScreen() {
  const { navigate } = useTypedNavigation();
  const { callback } = useParams<'Contacts'>();
  const entries = contactEntries(useContacts());
  const [search, setSearch] = useState('');
  // Derived on each render rather than stored, so a contact added or deleted elsewhere shows up
  // under the current search too.
  const found = searchContacts(entries, search);

  const open = (key: string) => {
    // The rows are keys of the address book, and a key need not be an address. Such a row is
    // listed, but pressing it does nothing.
    const address = parseAddress(key);
    if (!address) return;
    // The two ways take different forms: the caller gets the parsed address, the route gets the
    // key as it stands in the book. After the callback nothing more happens here, so the screen
    // doesn't close itself.
    if (callback) callback(address);
    else navigate('Contact', { address: key });
  };
  // The order of the cases matters: 5 entries with 0 found means a failed search, 0 entries means
  // an empty book. The search field follows the entries and not the matches, so it stays in place
  // when a search finds nothing.
  return (
    <SettingsScreen
      title={t('contacts.title')}
      header={entries.length > 0 ? <SearchHeader text={search} onChange={setSearch} /> : undefined}
    >
      {found.length > 0 ? (
        <ContactList addresses={found} onPress={open} />
      ) : entries.length > 0 ? (
        <NotFound />
      ) : (
        <NoContacts />
      )}
      {callback ? null : (
        <Buttons>
          <RoundButton title={t('contacts.add')} onPress={() => navigate('ContactNew')} />
        </Buttons>
      )}
    </SettingsScreen>
  );
}

function NotFound() {
  const theme = useTheme();
  return (
    <Content contentInsetAdjustmentBehavior="automatic">
      <Text aria-live="polite" style={[Typography.regular17_24, centredText, { color: theme.textSecondary }]}>
        {t('common.notFound')}
      </Text>
    </Content>
  );
}

/**
 * `EmptyBook` shows a loading state until the book has been read. The recent counterparties below
 * it don't wait for that.
 */
function NoContacts() {
  const recent = useRecentCounterparties();
  return (
    <Content contentInsetAdjustmentBehavior="automatic">
      <EmptyBook scene="contacts" title={t('contacts.empty')} text={t('contacts.description')} />
      <View>
        {recent.map((address) => (
          <ContactTransactionView key={address.toString()} address={address} />
        ))}
      </View>
    </Content>
  );
}
