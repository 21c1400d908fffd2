import { useScreenAccount } from '@/core/appState/useScreenAccount';
import { useNetwork } from '@/core/network';
import { usePagedQuery } from '@/sync/cache/pagedQuery';
import { tonHistoryQuery } from '@/sync/history/feeds';
import { type FriendlyAddress, parseFriendlyAddress } from '@/ton/address';

const ENTRIES = 10;

/** Whom the current wallet's newest transactions were with: each once, the latest first, in the form that it came in. */
export function useRecentCounterparties(): FriendlyAddress[] {
  const { entries } = usePagedQuery(tonHistoryQuery(useScreenAccount()?.address ?? '', useNetwork()));
  const parties = (entries ?? [])
    .slice(0, ENTRIES)
    .flatMap((entry) => (entry.type === 'ton' && parseFriendlyAddress(entry.data?.operation.address ?? '')) || []);
  return parties.filter(({ address }, index) => parties.findIndex((other) => other.address.equals(address)) === index);
}
