/*
 * Shows a searchable list of recipients and hands the chosen one to the caller's onSelected. The
 * typed text drives the field at once, while a debounced copy of it drives the search. The
 * matching sections are then cut to a number of rows that grows as the user scrolls towards the
 * end.
 */
import { useState } from 'react';
import { type NativeScrollEvent, type NativeSyntheticEvent, ScrollView, StyleSheet, View } from 'react-native';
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
import { firstRows, searchRecipients } from './data/recipients';
import { useRecipients } from './data/useRecipients';

/** More than any screen has room for. */
const ROWS = 30;

/** Lets the user pick a recipient among those they have to do with. */
export const AddressBookFragment = fragment(AddressBookScreen);

function AddressBookScreen() {
  const { account, onSelected } = useParams<'AddressBook'>();
  const { goBack } = useTypedNavigation();
  const { bottom } = useSafeAreaInsets();
  const handBack = useHandBack();
  const [text, setText] = useState('');
  // Filtering by text itself would search all recipients again at each key.
  const query = useDebouncedValue(text, 500);
  const recipients = useRecipients(account);
  const sections = searchRecipients(recipients, query);
  // Each row asks what kind of contract it is, and hundreds at once would hold the screen up.
  const [drawn, setDrawn] = useState(ROWS);
  const few = firstRows(sections, drawn);
  const drawMore = ({ nativeEvent }: NativeSyntheticEvent<NativeScrollEvent>) => {
    const { contentOffset, contentSize, layoutMeasurement } = nativeEvent;
    // The rest is measured from the top of the visible part, so this holds once less than one more
    // screen lies below it. With a view 800 high and content of 3000, it starts just past an
    // offset of 1400.
    const isNearEnd = contentSize.height - contentOffset.y < 2 * layoutMeasurement.height;
    // Fewer rows than the limit means that nothing is left to add. With 45 matches, 30 rows grow
    // to a limit of 60, which shows 45 and then stays. Several scroll events before the next
    // render all set the same value, so they can't skip ahead.
    if (isNearEnd && few.flatMap(({ items }) => items).length === drawn) setDrawn(drawn + ROWS);
  };
  const choose = (item: AddressSearchItem) => handBack(() => onSelected(item));

  return (
    <View style={styles.screen}>
      <SheetHeader title={t('common.addressBook')} onClosePressed={goBack} />
      <SearchField value={text} onValueChange={setText} style={styles.search} />
      <ScrollView
        keyboardDismissMode="on-drag"
        keyboardShouldPersistTaps="handled"
        automaticallyAdjustKeyboardInsets
        onScroll={drawMore}
        scrollEventThrottle={100}
        contentContainerStyle={{ paddingHorizontal: 16, paddingBottom: isIos ? 0 : bottom + 16 }}
      >
        {few.map(({ title, items }) => (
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
