/*
 * Prepares the amounts of a pending transfer for display, and flags tokens whose ticker imitates a
 * known jetton.
 */
import { useNetwork } from '@/core/network';
import { addressKey } from '@/sync/cache/addressKey';
import { judge, useKnownJettons } from '@/sync/jettons/known';
import { amountsOf, type PendingTransaction } from '@/sync/transfers/pendingRecords';

/** `amountsOf`, with a mark for each token that passes for another. */
export function usePendingAmounts(record: PendingTransaction) {
  const network = useNetwork();
  const known = useKnownJettons(network.isTestnet);
  const { tokens, coins } = amountsOf(record);
  // `master` is swapped for `key`, its form on the current network, which is also what `judge`
  // compares with the known jettons.
  const marked = tokens.map(({ master, ...token }) => {
    const key = addressKey(master, network);
    return { ...token, key, isScam: judge({ ticker: token.symbol, master: key }, known).isSCAM };
  });
  return { tokens: marked, coins };
}
