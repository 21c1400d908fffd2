import { fragment } from '@/navigation/fragment';
import { useIsLedgerRoute } from '../../ledger/data/useIsLedgerRoute';
import { JettonsList } from './components/JettonsList';

/** What stands behind "Show more" of a section of home. */
export const ProductsListFragment = fragment(ProductsList);

function ProductsList() {
  return <JettonsList isLedger={useIsLedgerRoute()} />;
}
