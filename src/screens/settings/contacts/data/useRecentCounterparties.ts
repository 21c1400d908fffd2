import { useScreenAccount } from '@/core/appState/useScreenAccount';
import { usePagedQuery } from '@/sync/cache/pagedQuery';
import { storedOf, tonHistoryQuery } from '@/sync/history/feeds';
import { formatTransactions, type TonTransaction } from '@/sync/history/formatTransactions';
import { useFormatContext } from '@/sync/history/useFormatContext';
import { type FriendlyAddress, parseFriendlyAddress } from '@/ton/address';

const ENTRIES = 10;

/** Whom the current wallet's newest transactions were with: each once, the latest first, in the form that it came in. */
export function useRecentCounterparties(): FriendlyAddress[] {
  const owner = useScreenAccount()?.address ?? '';
  const context = useFormatContext(owner);
  const { entries } = usePagedQuery(tonHistoryQuery(owner, context.network));
  return partiesOf(formatTransactions((entries ?? []).slice(0, ENTRIES).flatMap(storedOf), context));
}

/** Without those whom only a stranger's tokens name. */
export function partiesOf(transactions: readonly TonTransaction[]): FriendlyAddress[] {
  const proven = transactions.filter(
    ({ isClaimed, item, operation }) => !isClaimed && item.kind === operation.items[0]?.kind,
  );
  const parties = proven.flatMap(({ counterparty }) => parseFriendlyAddress(counterparty) ?? []);
  return parties.filter(({ address }, index) => parties.findIndex((other) => other.address.equals(address)) === index);
}
