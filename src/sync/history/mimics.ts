import type { Network } from '@/core/network';
import { addressKey } from '../cache/addressKey';
import type { TonTransaction } from './formatTransactions';
import type { JettonTransfer } from './transactionRecords';

// Anybody can make an address that begins and ends like another. Who does so sends next to nothing, and waits for the user
// to copy it from the history in place of the one that was paid.

interface Party {
  /** In the network's friendly form. */
  key: string;
  isPaid: boolean;
}

const parties = new WeakMap<object, Party>();

function partyOf(transfer: TonTransaction | JettonTransfer, owner: string, network: Network): Party {
  if (!('source' in transfer)) return { key: addressKey(transfer.counterparty, network), isPaid: transfer.isOutgoing };
  const isPaid = addressKey(transfer.source, network) === owner;
  return { key: addressKey(isPaid ? transfer.destination : transfer.source, network), isPaid };
}

/** What a row shows of an address. */
const endsOf = (key: string) => key.slice(0, 4) + key.slice(-4);

const marked = new WeakMap<object, object>();

/** Gives what marks those of the transfers that came from such an address. `owner` in the network's friendly form. */
export function mimicsAmong<Transfer extends TonTransaction | JettonTransfer>(
  transfers: readonly Transfer[],
  { owner, network }: { owner: string; network: Network },
): (transfer: Transfer) => Transfer {
  const lookUp = (transfer: Transfer) => {
    if (!parties.has(transfer)) parties.set(transfer, partyOf(transfer, owner, network));
    return parties.get(transfer)!;
  };
  const paid = new Set(transfers.flatMap((transfer) => (lookUp(transfer).isPaid ? lookUp(transfer).key : [])));
  const ends = new Set([...paid].map(endsOf));
  return (transfer) => {
    const { key } = lookUp(transfer);
    if (paid.has(key) || !ends.has(endsOf(key))) return transfer;
    if (!marked.has(transfer)) marked.set(transfer, { ...transfer, isMimic: true });
    return marked.get(transfer) as Transfer;
  };
}
