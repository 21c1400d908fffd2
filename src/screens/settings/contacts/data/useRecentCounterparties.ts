import { useScreenAccount } from '@/core/appState/useScreenAccount';
import { usePagedQuery } from '@/sync/cache/pagedQuery';
import { storedOf, tonHistoryQuery } from '@/sync/history/feeds';
import { formatTransactions, type TonTransaction } from '@/sync/history/formatTransactions';
import { mimicsAmong } from '@/sync/history/mimics';
import { useFormatContext } from '@/sync/history/useFormatContext';
import { type FriendlyAddress, parseFriendlyAddress } from '@/ton/address';

const ENTRIES = 10;

/** Whom the current wallet's newest transactions were with: each once, the latest first, in the form that it came in. */
export function useRecentCounterparties(): FriendlyAddress[] {
  const owner = useScreenAccount()?.address ?? '';
  const context = useFormatContext(owner);
  const { entries } = usePagedQuery(tonHistoryQuery(owner, context.network));
  const mark = mimicsAmong(formatTransactions((entries ?? []).flatMap(storedOf), context), context);
  return partiesOf(formatTransactions((entries ?? []).slice(0, ENTRIES).flatMap(storedOf), context).map(mark));
}

/** Without those whom only a stranger's tokens name, and those whose address passes for another's. */
export function partiesOf(transactions: readonly TonTransaction[]): FriendlyAddress[] {
  const proven = transactions.filter(
    ({ isClaimed, isMimic, item, operation }) => !isClaimed && !isMimic && item.kind === operation.items[0]?.kind,
  );
  const parties = proven.flatMap(({ counterparty }) => parseFriendlyAddress(counterparty) ?? []);
  return parties.filter(({ address }, index) => parties.findIndex((other) => other.address.equals(address)) === index);
}
