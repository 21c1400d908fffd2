import { within } from '@/core/calls/within';
import { captureError } from '@/core/log';
import { entriesOf } from '@/sync/cache/pagedQuery';
import { queryClient } from '@/sync/cache/queryClient';
import { markAsPaid, type Owner } from '@/sync/exchange/marks';
import type { ChangellyTransaction } from '@/sync/exchange/orderRecords';
import { accountHistoryQuery, type FeedEntry, storedOf } from '@/sync/history/feeds';
import { findReturned, type Returned } from '@/sync/history/returned';
import { movementsOf } from '@/sync/history/solanaMovements';
import type { StoredMessage } from '@/sync/history/transactionRecords';
import { resolveOperation } from '@/sync/transfers/resolveOperation';
import { type Address, parseAddress } from '@/ton/address';
import { Cell } from '@/ton/cell/Cell';
import { parseBody } from '@/ton/messageBody';

/** A screen may be reading the same history, and goes on trying for ever. */
const LONGEST_MS = 10_000;

type Order = Pick<ChangellyTransaction, 'id' | 'payinAddress' | 'createdAt' | 'expiresAt'>;

/**
 * Whether the wallet has paid the order from another phone. The exchange may not have seen that yet. If so, the order gets
 * its mark here too. A history that can't be read tells nothing.
 */
export async function findDeposit(order: Order, owner: Owner): Promise<boolean> {
  const history = accountHistoryQuery(owner.wallet, owner.solanaAddress ?? '', owner);
  try {
    const read = queryClient.fetchInfiniteQuery({ ...history, staleTime: 0, retry: false });
    const isPaid = holdsDeposit(entriesOf(await within(LONGEST_MS, read)), order, owner);
    if (isPaid) markAsPaid(order, owner);
    return isPaid;
  } catch (error) {
    captureError(error, 'findDeposit');
    return false;
  }
}

/** What came back pays for nothing. */
export function holdsDeposit(newestFirst: readonly FeedEntry[], order: Order, owner: Owner): boolean {
  const returned = findReturned(newestFirst.flatMap(storedOf));
  return newestFirst.some((entry) => pays(entry, returned, order, owner));
}

/** Whom a message of the wallet pays: for tokens, the recipient that it names. Null if that can't be read. */
function recipientOf({ info, body }: StoredMessage, isTestnet: boolean): Address | null {
  const account = info.type === 'internal' && parseAddress(info.dest);
  if (!account) return null;
  try {
    const message = { account, amount: 0n, body: parseBody(Cell.fromBase64(body)) };
    return parseAddress(resolveOperation(message, isTestnet).address);
  } catch {
    return null;
  }
}

/** The exchange may use an address again: only what was sent since the order was made is for it. */
function pays(
  { type, data }: FeedEntry,
  returned: Returned,
  { payinAddress, createdAt }: Order,
  { isTestnet, solanaAddress = '' }: Owner,
): boolean {
  const since = Date.parse(createdAt) / 1000 || 0;
  if (type === 'ton') {
    const target = parseAddress(payinAddress);
    if (!data || !target || data.time < since) return false;
    const lost = returned.get(data.lt) ?? [];
    return data.outMessages.some(
      (message, index) => recipientOf(message, isTestnet)?.equals(target) && !lost.includes(index),
    );
  }
  if (!data || data.timestamp < since || data.transactionError !== null) return false;
  // Anybody can pay there, and something to the wallet with it.
  return movementsOf(data, solanaAddress).some(({ kind, to }) => kind === 'out' && to === payinAddress);
}
