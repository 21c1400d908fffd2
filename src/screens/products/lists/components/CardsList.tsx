/*
 * Shows the card-service accounts or the prepaid cards of one owner as a scrolling list under a
 * sheet header. The owner's address comes from the kind of account that isLedger picks, and both
 * the list and the favorite are looked up by it. isPrepaid chooses the title and one of two
 * branches that exclude each other; without an owner neither is drawn and the header stands alone.
 */
import { StyleSheet, View } from 'react-native';
import { useAccountOfKind } from '@/core/appState/useScreenAccount';
import { t } from '@/i18n/t';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { useFavoriteNuvelaAccount } from '@/sync/card/favoriteNuvelaAccount';
import { useNuvelaAccounts } from '@/sync/card/useNuvelaAccounts';
import { SheetHeader } from '@/ui/components/SheetHeader';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { NuvelaAccountItem, NuvelaItemContentType } from '../../../card/accounts/components/NuvelaAccountItem';
import { NuvelaPrepaidCard } from '../../../card/accounts/components/NuvelaPrepaidCard';
import { RowList } from './RowList';

/**
 * Kept outside the component so that each account row gets the same object on every render.
 */
const balance = { type: NuvelaItemContentType.BALANCE };

/** Every account, or every prepaid card, at the card service. A row closes the list before it opens its page. */
export function CardsList({ isPrepaid, isLedger }: { isPrepaid: boolean; isLedger: boolean }) {
  const theme = useTheme();
  const { goBack } = useTypedNavigation();
  // Undefined when there is no such account. The two hooks below still run with it, since hooks
  // can't be called conditionally.
  const owner = useAccountOfKind(isLedger)?.address;
  const list = useNuvelaAccounts(owner);
  const [favorite] = useFavoriteNuvelaAccount(owner);

  // Spread into both kinds of row, so a change here reaches accounts and prepaid cards alike.
  const row = { isLedger, onBeforeOpen: goBack, itemStyle: { backgroundColor: theme.surfaceOnElevation } };
  return (
    <View style={styles.fill}>
      <SheetHeader
        title={t(`products.nuvela.accounts.${isPrepaid ? 'prepaidTitle' : 'title'}`)}
        onBackPressed={goBack}
      />
      {owner && isPrepaid ? (
        <RowList
          data={list?.prepaidCards}
          renderItem={({ item }) => <NuvelaPrepaidCard {...row} owner={owner} card={item} />}
        />
      ) : null}
      {owner && !isPrepaid ? (
        <RowList
          data={list?.accounts}
          renderItem={({ item }) => (
            <NuvelaAccountItem
              {...row}
              owner={owner}
              account={item}
              content={balance}
              hideCardsIfEmpty
              cardsClickable
              isFavorite={!!favorite && item.address === favorite}
            />
          )}
        />
      ) : null}
    </View>
  );
}

const styles = StyleSheet.create({ fill: { flex: 1 } });
