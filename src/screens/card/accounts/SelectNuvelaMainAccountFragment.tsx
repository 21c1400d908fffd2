/*
 * Lets the user pick which of the owner's spending accounts is the favourite. The owner is the
 * address of the screen's account, and both the list and the favourite are read for it. A press on
 * a row hands that account's address to `choose`, which calls the setter. The screen keeps no
 * selection of its own, so the mark moves only when the favourite hook returns another address.
 */
import { ScrollView, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useScreenAccount } from '@/core/appState/useScreenAccount';
import { t } from '@/i18n/t';
import { fragment } from '@/navigation/fragment';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { useFavoriteNuvelaAccount, useSpendingAccounts } from '@/sync/card/favoriteNuvelaAccount';
import { SheetHeader } from '@/ui/components/SheetHeader';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { NuvelaAccountItem, NuvelaItemContentType } from './components/NuvelaAccountItem';

/** Whose address home shows in cards mode. */
export const SelectNuvelaMainAccountFragment = fragment(SelectNuvelaMainAccountScreen);

function SelectNuvelaMainAccountScreen() {
  const theme = useTheme();
  const { bottom } = useSafeAreaInsets();
  const { goBack } = useTypedNavigation();
  // May be undefined. The two hooks below still run then, and the sheet shows its header without
  // rows.
  const owner = useScreenAccount()?.address;
  const accounts = useSpendingAccounts(owner);
  const [favorite, setFavorite] = useFavoriteNuvelaAccount(owner);
  // An account without an address can't become the favourite, and a press on the marked one sets
  // nothing.
  const choose = (address: string | null | undefined) => address && address !== favorite && setFavorite(address);

  // With no favourite set, `!!favorite` keeps every row unmarked, even one whose own address is
  // empty too.
  return (
    <View style={styles.fill}>
      <SheetHeader title={t('wallet.mainAccount')} onClosePressed={goBack} />
      <ScrollView role="radiogroup" contentContainerStyle={[styles.list, { paddingBottom: bottom + 16 }]}>
        {owner &&
          accounts.map((account) => (
            <NuvelaAccountItem
              key={account.id}
              owner={owner}
              account={account}
              hideCardsIfEmpty
              content={{ type: NuvelaItemContentType.SELECT, isSelected: !!favorite && account.address === favorite }}
              onOpen={() => choose(account.address)}
              itemStyle={{ backgroundColor: theme.surfaceOnElevation }}
            />
          ))}
      </ScrollView>
    </View>
  );
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
  list: { gap: 16, padding: 16 },
});
