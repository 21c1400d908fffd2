import { useNetwork } from '@/core/network';
import { t } from '@/i18n/t';
import type { AddressSearchItem } from '@/navigation/params/settings';
import type { Address } from '@/ton/address';
import { useNuvelaAccountTargets } from '../../../data/nuvelaTargets';
import { matching, nuvelaItem } from '../../data/recipients';
import { AddressSearchSection } from './AddressSearchSection';

interface NuvelaAccountsSearchProps {
  owner: Address;
  query: string;
  onSelect: (item: AddressSearchItem) => void;
}

/** The user's spending accounts, as ready recipients under the field. */
export function NuvelaAccountsSearch({ owner, query, onSelect }: NuvelaAccountsSearchProps) {
  const { isTestnet } = useNetwork();
  const all = useNuvelaAccountTargets(owner)
    .filter(({ accountType }) => accountType !== 'vesting')
    .map((target) => nuvelaItem(target, isTestnet));
  const items = matching(all, query);
  if (items.length === 0) return null;
  return <AddressSearchSection title={t('products.nuvela.accounts.title')} items={items} onSelect={onSelect} />;
}
