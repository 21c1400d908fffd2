import { useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { t } from '@/i18n/t';
import { fragment, useParams } from '@/navigation/fragment';
import type { AddressSearchItem } from '@/navigation/params/settings';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { useHandBack } from '@/navigation/useHandBack';
import { isIos } from '@/platform/os';
import { SearchField } from '@/ui/components/SearchField';
import { SheetHeader } from '@/ui/components/SheetHeader';
import { useDebouncedValue } from '@/ui/components/useDebouncedValue';
import { AddressSearchSection } from './components/recipient/AddressSearchSection';
import { searchRecipients } from './data/recipients';
import { useRecipients } from './data/useRecipients';

/** Lets the user pick a recipient among those they have to do with. */
export const AddressBookFragment = fragment(AddressBookScreen);

function AddressBookScreen() {
  const { account, onSelected } = useParams<'AddressBook'>();
  const { goBack } = useTypedNavigation();
  const { bottom } = useSafeAreaInsets();
  const handBack = useHandBack();
  const [text, setText] = useState('');
  const query = useDebouncedValue(text, 500);
  const recipients = useRecipients(account);
  const sections = searchRecipients(recipients, query);
  const choose = (item: AddressSearchItem) => handBack(() => onSelected(item));

  return (
    <View style={styles.screen}>
      <SheetHeader title={t('common.addressBook')} onClosePressed={goBack} />
      <SearchField value={text} onValueChange={setText} style={styles.search} />
      <ScrollView
        keyboardDismissMode="on-drag"
        keyboardShouldPersistTaps="handled"
        automaticallyAdjustKeyboardInsets
        contentContainerStyle={{ paddingHorizontal: 16, paddingBottom: isIos ? 0 : bottom + 16 }}
      >
        {sections.map(({ title, items }) => (
          <AddressSearchSection key={title} title={title} items={items} onSelect={choose} />
        ))}
      </ScrollView>
    </View>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1 },
  search: { marginHorizontal: 16, marginTop: 16 },
});
