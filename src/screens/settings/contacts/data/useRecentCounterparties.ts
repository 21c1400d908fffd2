import { useScreenAccount } from '@/core/appState/useScreenAccount';
import { addressKey } from '@/sync/cache/addressKey';
import { usePagedQuery } from '@/sync/cache/pagedQuery';
import { isDepositAddress } from '@/sync/exchange/marks';
import { storedOf, tonHistoryQuery } from '@/sync/history/feeds';
import { formatTransactions, type TonTransaction } from '@/sync/history/formatTransactions';
import { mimicsAmong } from '@/sync/history/mimics';
import type { FormatContext } from '@/sync/history/prepareMessages';
import { useFormatContext } from '@/sync/history/useFormatContext';
import { useFamiliarAddresses } from '@/sync/parties/useFamiliarAddresses';
import { type Address, parseAddress } from '@/ton/address';
import { isTxSPAM, type SpamCheckContext, useSpamCheckContext } from '../../../history/data/spam';

const ENTRIES = 10;

/** Whom the current wallet's newest transactions were with: each once, the latest first. */
export function useRecentCounterparties(): Address[] {
  const owner = useScreenAccount()?.address ?? '';
  const context = useFormatContext(owner);
  const spamContext = useSpamCheckContext();
  const { entries } = usePagedQuery(tonHistoryQuery(owner, context.network));
  const familiar = useFamiliarAddresses();
  const mark = mimicsAmong(formatTransactions((entries ?? []).flatMap(storedOf), context), { ...context, familiar });
  const newest = formatTransactions((entries ?? []).slice(0, ENTRIES).flatMap(storedOf), context);
  return partiesOf(newest.map(mark), { ...spamContext, jettons: context.jettons });
}

type Context = SpamCheckContext & Pick<FormatContext, 'jettons'>;

/** Whoever pays one loses the coins. Those of other owners are known by what they do. */
const isTokenContract = ({ counterparty, operation }: TonTransaction, context: Context): boolean =>
  !!context.jettons[addressKey(counterparty, context)] ||
  operation.op?.res === 'known.cashback' ||
  operation.op?.res === 'known.burn';

/**
 * Without senders of spam, those whom only a stranger's tokens name, those whose address passes for another's, whoever got
 * what a payment left over, the contracts of tokens, and the addresses that an exchange gave for a single deposit.
 */
export function partiesOf(transactions: readonly TonTransaction[], context: Context): Address[] {
  const proven = transactions.filter(
    (tx) =>
      !tx.isClaimed &&
      !tx.isImpostor &&
      !tx.message?.isRest &&
      !isDepositAddress(tx.counterparty) &&
      !isTokenContract(tx, context) &&
      tx.item.kind === tx.operation.items[0]?.kind &&
      !isTxSPAM(tx, context),
  );
  const parties = proven.flatMap(({ counterparty }) => parseAddress(counterparty) ?? []);
  return parties.filter((party, index) => parties.findIndex((other) => other.equals(party)) === index);
}
