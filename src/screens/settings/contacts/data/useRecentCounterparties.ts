import { useScreenAccount } from '@/core/appState/useScreenAccount';
import { usePagedQuery } from '@/sync/cache/pagedQuery';
import { marksFor } from '@/sync/history/acquaintances';
import { storedOf, tonHistoryQuery } from '@/sync/history/feeds';
import { formatTransactions, type TonTransaction } from '@/sync/history/formatTransactions';
import { isPayee, type PayeeContext } from '@/sync/history/isPayee';
import { useFormatContext } from '@/sync/history/useFormatContext';
import { useIsImpostor } from '@/sync/history/useIsImpostor';
import { type Address, parseAddress } from '@/ton/address';
import { isTxSPAM, type SpamCheckContext, useSpamCheckContext } from '../../../history/data/spam';

const ENTRIES = 10;

/** Whom the current wallet's newest transactions were with: each once, the latest first. */
export function useRecentCounterparties(): Address[] {
  const owner = useScreenAccount()?.address ?? '';
  const context = useFormatContext(owner);
  const spamContext = useSpamCheckContext();
  const { entries } = usePagedQuery(tonHistoryQuery(owner, context.network));
  const mark = marksFor(useIsImpostor(), context);
  const newest = formatTransactions((entries ?? []).slice(0, ENTRIES).flatMap(storedOf), context);
  return partiesOf(newest.map(mark), { ...spamContext, jettons: context.jettons });
}

/**
 * Without those who can't be paid, senders of spam, those whom only a stranger's tokens name, and those whose address passes
 * for another's.
 */
export function partiesOf(
  transactions: readonly TonTransaction[],
  context: SpamCheckContext & PayeeContext,
): Address[] {
  const proven = transactions.filter(
    (tx) => !tx.isClaimed && !tx.isImpostor && isPayee(tx, context) && !isTxSPAM(tx, context),
  );
  const parties = proven.flatMap(({ counterparty }) => parseAddress(counterparty) ?? []);
  return parties.filter((party, index) => parties.findIndex((other) => other.equals(party)) === index);
}
