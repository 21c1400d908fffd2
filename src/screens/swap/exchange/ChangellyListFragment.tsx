/*
 * Lists the currencies that can pay for the asset chosen one step earlier, which arrives as the
 * `currencyTo` route parameter. That asset goes into the currencies hook, whose result feeds the
 * list. A press on a row hands both sides of the pair to the calculation screen, so nothing chosen
 * here is kept in this component.
 */
import { FlatList, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { t } from '@/i18n/t';
import { fragment, useParams } from '@/navigation/fragment';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { AnimatedSkeleton } from '@/ui/components/AnimatedSkeleton';
import { ASSET_ITEM_HEIGHT } from '@/ui/components/assetItemHeight';
import { SheetHeader } from '@/ui/components/SheetHeader';
import { LoadingNote } from '@/ui/feedback/WaitNote';
import { raisedTheme } from '@/ui/theme/raisedTheme';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { CoinItem } from '../../products/components/rows/CoinItem';
import { paidFace } from './data/coinFace';
import { useChangellyCurrencies } from './data/currencies';

/** The second step of an exchange: what the user pays with. */
export const ChangellyListFragment = fragment(ChangellyListScreen);

function ChangellyListScreen() {
  const { currencyTo } = useParams<'ChangellyList'>();
  const theme = raisedTheme(useTheme());
  // Added to 16 for the bottom padding of the list, so the last row can scroll clear of the system
  // bar. `paddingBottom` is more specific than `padding` and wins over it.
  const { bottom } = useSafeAreaInsets();
  const { goBack, navigateChangellyCalculation } = useTypedNavigation();
  // FlatList takes missing data as an empty list and then draws `Placeholders`, so there is no
  // separate loading branch.
  const { data: currencies } = useChangellyCurrencies(currencyTo);
  return (
    <View style={styles.fill}>
      <SheetHeader title={t('order.chooseCrypto')} onClosePressed={goBack} />
      <FlatList
        data={currencies}
        keyExtractor={({ ticker }) => ticker}
        renderItem={({ item: currencyFrom }) => (
          <CoinItem
            {...paidFace(currencyFrom)}
            theme={theme}
            withArrow
            onPress={() => navigateChangellyCalculation({ currencyTo, currencyFrom })}
          />
        )}
        ListEmptyComponent={Placeholders}
        contentContainerStyle={[styles.rows, styles.list, { paddingBottom: bottom + 16 }]}
      />
    </View>
  );
}

/**
 * FlatList puts this whole block into its content container as one child, so the container's gap
 * doesn't reach the rows inside. That is why `styles.rows` is applied here again.
 */
const Placeholders = () => (
  <View style={styles.rows}>
    {[1, 2, 3].map((row) => (
      <AnimatedSkeleton key={row} height={ASSET_ITEM_HEIGHT} style={styles.placeholder} />
    ))}
    <LoadingNote />
  </View>
);

const styles = StyleSheet.create({
  fill: { flex: 1 },
  rows: { gap: 16 },
  list: { padding: 16 },
  placeholder: { borderRadius: 20 },
});
