/*
 * Picks the full list for a section by the route's type, either jettons or cards, and passes on
 * whether the route belongs to a hardware wallet.
 */
import { fragment, useParams } from '@/navigation/fragment';
import { useIsLedgerRoute } from '@/navigation/useIsLedgerRoute';
import { CardsList } from './components/CardsList';
import { JettonsList } from './components/JettonsList';

/** What stands behind "Show more" of a section of home. */
export const ProductsListFragment = fragment(ProductsList);

function ProductsList() {
  const { type } = useParams<'ProductsList'>();
  const isLedger = useIsLedgerRoute();
  if (type === 'jettons') return <JettonsList isLedger={isLedger} />;
  // Any type but 'jettons' ends here, and only 'nuvela-cards' asks for prepaid cards.
  return <CardsList isPrepaid={type === 'nuvela-cards'} isLedger={isLedger} />;
}
