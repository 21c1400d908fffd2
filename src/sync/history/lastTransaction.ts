import { QueryObserver } from '@tanstack/react-query';
import type { Network } from '@/core/network';
import { lastBlock } from '../blocks/lastBlock';
import { queryClient } from '../cache/queryClient';
import { accountLiteQuery } from '../chain/accountLite';
import type { TransactionId } from './transactionRecords';

/**
 * Where an account's history begins; null if it has none. Raises when a read of the account fails.
 *
 * It comes from the balance's own query, so that one read serves both. A block touches the two together, and an answer
 * from before that would give the old page one, marked as fresh: so this waits for the one that follows the touch.
 */
export async function lastTransaction(
  address: string,
  network: Network,
  signal: AbortSignal,
): Promise<TransactionId | null> {
  // Waiting here also lets the block's other touches come first.
  const newest = await lastBlock(network);
  signal.throwIfAborted();
  const observer = new QueryObserver(queryClient, accountLiteQuery(address, network));
  const query = observer.getCurrentQuery();
  const { promise, resolve, reject } = Promise.withResolvers<TransactionId | null>();

  function look() {
    const { data, fetchStatus, isInvalidated } = query.state;
    // An account that every block touches is never at rest.
    if (data && (data.block >= newest || (fetchStatus === 'idle' && !isInvalidated))) resolve(data.account.last);
  }
  const stopListening = queryClient.getQueryCache().subscribe((event) => {
    if (event.query !== query || event.type !== 'updated') return;
    if (event.action.type === 'failed' || event.action.type === 'error') reject(event.action.error);
    // Not at once: a read that was touched on its way is followed by the next in the same turn.
    else queueMicrotask(look);
  });
  const stopUsing = observer.subscribe(() => {});
  const giveUp = () => reject(signal.reason);
  signal.addEventListener('abort', giveUp);
  look();
  return promise.finally(() => {
    signal.removeEventListener('abort', giveUp);
    stopListening();
    stopUsing();
  });
}
