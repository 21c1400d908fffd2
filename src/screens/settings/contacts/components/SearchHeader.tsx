/*
 * Offers the title, a close button and a search field in two ways, chosen once when the module
 * loads, so a mounted header never switches between them. On iOS the navigation bar is configured
 * and nothing is drawn; elsewhere the header and the field are ordinary components. Both report
 * the text through `onChange`.
 */
import { StyleSheet } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { t } from '@/i18n/t';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { isIos } from '@/platform/os';
import { useScreenHeader } from '@/ui/components/ScreenHeader';
import { SearchField } from '@/ui/components/SearchField';
import { SheetHeader } from '@/ui/components/SheetHeader';
import { useTheme } from '@/ui/theme/ThemeProvider';

interface SearchHeaderProps {
  text: string;
  onChange: (text: string) => void;
}

/** The header of the contacts with its search field. iOS has one of its own. */
export const SearchHeader = isIos ? SystemHeader : OwnHeader;

/**
 * Takes no `text`: the system's field holds its own, and this only listens to it.
 */
function SystemHeader({ onChange }: SearchHeaderProps) {
  const theme = useTheme();
  const { bottom } = useSafeAreaInsets();
  const navigation = useTypedNavigation();
  // The bottom padding is 16 more than the safe area, with 24 standing in where there is none: an
  // inset of 34 gives 50, an inset of 0 gives 40.
  useScreenHeader(navigation, theme, {
    title: t('contacts.title'),
    headerShown: true,
    onClosePressed: navigation.goBack,
    contentStyle: { backgroundColor: theme.elevation, paddingBottom: (bottom || 24) + 16 },
    headerSearchBarOptions: {
      placeholder: t('contacts.search'),
      hideWhenScrolling: false,
      hideNavigationBar: false,
      autoCapitalize: 'none',
      textColor: theme.textPrimary,
      onChangeText: ({ nativeEvent }) => onChange(nativeEvent.text),
      // Cancelling resets the search here as well, so the whole list comes back.
      onCancelButtonPress: () => onChange(''),
    },
  });
  return null;
}

function OwnHeader({ text, onChange }: SearchHeaderProps) {
  const { goBack } = useTypedNavigation();
  return (
    <>
      <SheetHeader title={t('contacts.title')} onClosePressed={goBack} />
      <SearchField value={text} onValueChange={onChange} placeholder={t('contacts.search')} style={styles.search} />
    </>
  );
}

const styles = StyleSheet.create({
  search: { marginHorizontal: 16, marginTop: 16 },
});
