import type { Network } from '@/core/network';
import { addressKey } from '../cache/addressKey';
import type { TonTransaction } from './formatTransactions';
import { movementsOf } from './solanaMovements';
import type { JettonTransfer, SolanaTransaction } from './transactionRecords';

// Anybody can make an address that begins and ends like another. Who does so sends next to nothing, and waits for the user
// to copy it from the history in place of the one that was paid.

type AnyTransfer = TonTransaction | JettonTransfer | SolanaTransaction;

interface Party {
  /** On TON in the network's friendly form. */
  key: string;
  isPaid: boolean;
}

const parties = new WeakMap<object, Party[]>();

function partiesOf(transfer: AnyTransfer, owner: string, network: Network): Party[] {
  if ('signature' in transfer) {
    // Anybody can have a payment out of this wallet fail, and that has a row too. The user's own are those that the user paid for.
    const isPaid = transfer.feePayer === owner;
    const types = ['native', 'token'] as const;
    return types.flatMap((type) => movementsOf(transfer, owner, type)).map(({ address }) => ({ key: address, isPaid }));
  }
  if (!('source' in transfer)) {
    return [{ key: addressKey(transfer.counterparty, network), isPaid: transfer.isOutgoing }];
  }
  const isPaid = addressKey(transfer.source, network) === owner;
  return [{ key: addressKey(isPaid ? transfer.destination : transfer.source, network), isPaid }];
}

/** What a row shows of an address. */
const endsOf = (key: string) => key.slice(0, 4) + key.slice(-4);

const marked = new WeakMap<object, object>();

/**
 * Gives what marks a transfer that came from such an address. `transfers` say whom the user has paid; `owner` is written
 * as `key` is.
 */
export function mimicsAmong(
  transfers: readonly AnyTransfer[],
  { owner, network }: { owner: string; network: Network },
): <Transfer extends AnyTransfer>(transfer: Transfer) => Transfer {
  const lookUp = (transfer: AnyTransfer) => {
    if (!parties.has(transfer)) parties.set(transfer, partiesOf(transfer, owner, network));
    return parties.get(transfer)!;
  };
  const paid = new Set(
    transfers.flatMap((transfer) => lookUp(transfer).flatMap(({ key, isPaid }) => (isPaid ? key : []))),
  );
  const ends = new Set([...paid].map(endsOf));
  return <Transfer extends AnyTransfer>(transfer: Transfer) => {
    if (!lookUp(transfer).some(({ key }) => !paid.has(key) && ends.has(endsOf(key)))) return transfer;
    if (!marked.has(transfer)) marked.set(transfer, { ...transfer, isMimic: true });
    return marked.get(transfer) as Transfer;
  };
}
