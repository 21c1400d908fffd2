import type { Network } from '@/core/network';
import { addressKey } from '../cache/addressKey';
import { knownSolanaTokens } from '../jettons/solanaTokens';
import { endsOf, type Familiar, type Readings, readingLike, readingsOf, withPaid } from '../parties/impostors';
import type { TonTransaction } from './formatTransactions';
import { movementsOf } from './solanaMovements';
import type { JettonTransfer, SolanaTransaction } from './transactionRecords';

// Anybody can make an address that begins and ends like another. Who does so sends next to nothing, and waits for the user
// to copy it from the history in place of the real one.

type AnyTransfer = TonTransaction | JettonTransfer | SolanaTransaction;

interface Party {
  /** On TON in the network's friendly form. */
  key: string;
  /** As `readingsOf` gives them. */
  readings: Readings;
  isPaid: boolean;
  /** Unix seconds. */
  time: number;
}

interface Context {
  /** Written as `key` is. */
  owner: string;
  network: Network;
  /** What `useFamiliarAddresses` gives. */
  familiar: Familiar;
}

const party = (key: string, isPaid: boolean, time: number): Party => ({ key, readings: readingsOf(key), isPaid, time });

function partiesOf(transfer: AnyTransfer, { owner, network }: Context): Party[] {
  if ('signature' in transfer) {
    return movementsOf(transfer, owner).map(({ address, kind }) => party(address, kind === 'out', transfer.timestamp));
  }
  if (!('source' in transfer)) {
    return [party(addressKey(transfer.counterparty, network), transfer.isOutgoing, transfer.base.time)];
  }
  const isPaid = addressKey(transfer.source, network) === owner;
  const other = isPaid ? transfer.destination : transfer.source;
  return [party(addressKey(other, network), isPaid, transfer.transaction_now)];
}

const parties = new WeakMap<object, Party[]>();

/** Something that a stranger gave. */
interface Gift {
  key: string;
  /** Unix seconds. */
  time: number;
  asset: string;
  /** In parts of `WHOLE`, whatever the asset's decimals. */
  amount: bigint;
}

const WHOLE = 10n ** 9n;

/** Without tokens that anybody could have minted. Those of a token's own list are in the wallet's history, too. */
function giftsOf(transfer: AnyTransfer, { owner, network }: Context): Gift[] {
  if ('signature' in transfer) {
    return movementsOf(transfer, owner)
      .filter(({ kind, mint }) => kind === 'in' && (!mint || knownSolanaTokens.has(mint)))
      .map(({ address: key, amount, mint = 'SOL' }) => ({ key, time: transfer.timestamp, asset: mint, amount }));
  }
  // What the wallet refused went back.
  if ('source' in transfer || transfer.isOutgoing || transfer.isClaimed || transfer.status === 'failed') return [];
  const { counterparty, base, item, jettonMaster, jettonDecimals = 9 } = transfer;
  const amount = (item.amount * WHOLE) / 10n ** BigInt(jettonDecimals);
  const [key, asset] = [addressKey(counterparty, network), jettonMaster?.address ?? 'REZA'];
  return [{ key, time: base.time, asset, amount }];
}

/**
 * Of strangers whose addresses read alike, the first to give something is the real one. Gives those that came later and gave
 * less of the same coin. Of one that the first never gave, less than a whole one is next to nothing.
 */
function findFollowers(newestFirst: Gift[]): Set<string> {
  const gifts = newestFirst.reverse().sort((one, other) => one.time - other.time);
  const firsts = new Map<string, string>();
  for (const { key } of gifts) if (!firsts.has(endsOf(key))) firsts.set(endsOf(key), key);
  const isFirst = ({ key }: Gift) => firsts.get(endsOf(key)) === key;

  const placeOf = ({ key, asset }: Gift) => `${endsOf(key)} ${asset}`;
  const most = new Map<string, bigint>();
  for (const gift of gifts.filter(isFirst)) {
    if (gift.amount > (most.get(placeOf(gift)) ?? 0n)) most.set(placeOf(gift), gift.amount);
  }
  const later = gifts.filter((gift) => !isFirst(gift));
  const isAsGood = (gift: Gift) => gift.amount >= (most.get(placeOf(gift)) ?? WHOLE);
  const honest = new Set(later.filter(isAsGood).map(({ key }) => key));
  return new Set(later.map(({ key }) => key).filter((key) => !honest.has(key)));
}

/** The ends that at least two of these strangers have alike. */
function findContested(strangers: readonly Party[]): ReadonlySet<string> {
  const last = new Map(strangers.map(({ key, readings: [ends] }) => [ends, key]));
  return new Set(strangers.flatMap(({ key, readings: [ends] }) => (last.get(ends) === key ? [] : ends)));
}

const marked = new WeakMap<object, object>();

/** Gives what marks a transfer that came from such an address. `transfers` also say whom the user has paid. */
export function mimicsAmong(
  transfers: readonly AnyTransfer[],
  context: Context,
): <Transfer extends AnyTransfer>(transfer: Transfer) => Transfer {
  const lookUp = (transfer: AnyTransfer) => {
    if (!parties.has(transfer)) parties.set(transfer, partiesOf(transfer, context));
    return parties.get(transfer)!;
  };
  const all = transfers.flatMap(lookUp);
  const familiar = withPaid(
    context.familiar,
    all.filter(({ isPaid }) => isPaid),
  );
  const isTaken = readingLike(familiar);

  const contested = findContested(all.filter(({ readings }) => !isTaken(readings)));
  const isContested = (transfer: AnyTransfer) => lookUp(transfer).some(({ readings: [ends] }) => contested.has(ends));
  const followers = findFollowers(transfers.filter(isContested).flatMap((transfer) => giftsOf(transfer, context)));

  return <Transfer extends AnyTransfer>(transfer: Transfer) => {
    const isImpostor = ({ key, readings }: Party) => (isTaken(readings) ? !familiar.has(key) : followers.has(key));
    if (!lookUp(transfer).some(isImpostor)) return transfer;
    if (!marked.has(transfer)) marked.set(transfer, { ...transfer, isImpostor: true });
    return marked.get(transfer) as Transfer;
  };
}
