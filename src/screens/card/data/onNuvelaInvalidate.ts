import { queries } from '@/sync/cache/queries';
import { queryClient } from '@/sync/cache/queryClient';
import { Address } from '@/ton/address';

/** For when the web app closes: it may have changed anything but the invite. Raises for a text that is no address. */
export async function onNuvelaInvalidate(address: string, isTestnet: boolean): Promise<void> {
  const { all } = queries.nuvela(Address.parse(address).toString({ testOnly: isTestnet }));
  await queryClient.invalidateQueries({ queryKey: all, predicate: ({ queryKey }) => queryKey[2] !== 'invite' });
}
