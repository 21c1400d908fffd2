import { replaceEqualDeep } from '@tanstack/react-query';
import { addressKey } from '../cache/addressKey';
import { savingsTokens } from '../jettons/known';
import { guardedSolanaTokens } from '../jettons/solanaTokens';
import type { Acquaintance } from '../parties/impostors';
import type { TonTransaction } from './formatTransactions';
import type { FormatContext } from './prepareMessages';
import { movementsOf } from './solanaMovements';
import type { JettonTransfer, SolanaTransaction } from './transactionRecords';

type AnyTransfer = TonTransaction | JettonTransfer | SolanaTransaction;
/** The owner is written as the `key` of a party is. Solana's transactions need no jettons. */
type Context = Pick<FormatContext, 'owner' | 'network'> & Partial<Pick<FormatContext, 'jettons'>>;

/** Somebody whom a transfer was with. */
interface Party {
  /** On TON in the network's friendly form. */
  key: string;
  /** Unix seconds. */
  since: number;
  /**
   * As an `Acquaintance` has it. Null where the transfer makes nobody known: it may have cost its sender nothing, or a site
   * has added somebody whom the user never noticed.
   */
  worth: number | null;
}

function worthOf(transaction: TonTransaction, { network, jettons }: Context): number | null {
  const { base, item, isBatch, isOutgoing, status, jettonMaster, jettonDecimals = 9 } = transaction;
  // What bounced has an entry for each way, and nobody gave it.
  if (isBatch || status === 'failed' || base.parsed.bounced) return null;
  const amount = Number(item.amount) / 10 ** jettonDecimals;
  if (item.kind === 'ton') return isOutgoing && base.parsed.body?.type === 'payload' ? null : amount;
  if (!jettonMaster || !jettons?.[jettonMaster.address]?.isVerified) return null;
  // Of other tokens, one unit of the cheapest must not buy a good name, and what the user gave outdoes all dust.
  const isDollar = savingsTokens(network.isTestnet).get(jettonMaster.address)?.symbol.includes('USD');
  return isDollar ? amount : isOutgoing ? 2 : 0.01;
}

function partiesOnSolana(transaction: SolanaTransaction, owner: string): Party[] {
  const movements = movementsOf(transaction, owner);
  // Whatever gives and takes, or pays several, has more than one.
  const sides = new Set(movements.map(({ kind, address }) => (kind === 'in' ? kind : address)));
  const isPlain = transaction.transactionError === null && sides.size === 1;
  return movements.map(({ address: key, amount, mint }) => {
    const isReal = !mint || guardedSolanaTokens.has(mint);
    // A whole SOL is some hundred dollars.
    const worth = (Number(amount) / 1e9) * (mint ? 1 : 100);
    return { key, since: transaction.timestamp, worth: isPlain && isReal ? worth : null };
  });
}

function readParties(transfer: AnyTransfer, context: Context): Party[] {
  const { owner, network } = context;
  if ('signature' in transfer) return partiesOnSolana(transfer, owner);
  if ('source' in transfer) {
    const { source, destination, transaction_now: since, transaction_aborted: hasFailed, amount } = transfer;
    const other = addressKey(source, network) === owner ? destination : source;
    // Only those of dollars are asked what they were worth.
    return [{ key: addressKey(other, network), since, worth: hasFailed ? null : Math.abs(Number(amount)) / 1e6 }];
  }
  const { base, counterparty } = transfer;
  return [{ key: addressKey(counterparty, network), since: base.time, worth: worthOf(transfer, context) }];
}

const read = new WeakMap<AnyTransfer, Party[]>();

function partiesOf(transfer: AnyTransfer, context: Context): Party[] {
  if (!read.has(transfer)) read.set(transfer, readParties(transfer, context));
  return read.get(transfer)!;
}

/** By `key`, how well the user knows those whom transfers were with. */
export function acquaintancesIn(transfers: readonly AnyTransfer[], context: Context): Map<string, Acquaintance> {
  const known = new Map<string, Acquaintance>();
  for (const { key, since, worth } of transfers.flatMap((transfer) => partiesOf(transfer, context))) {
    if (worth === null) continue;
    const before = known.get(key) ?? { since, worth };
    known.set(key, { since: Math.min(since, before.since), worth: Math.max(worth, before.worth) });
  }
  return known;
}

const marked = new WeakMap<AnyTransfer, AnyTransfer>();

/** Gives what marks a transfer with an impostor. The same transfer gives the same object, so that its row isn't drawn again. */
export function marksFor(isImpostor: (key: string) => boolean, context: Context) {
  return <Transfer extends AnyTransfer>(transfer: Transfer): Transfer => {
    const impostors = partiesOf(transfer, context).flatMap(({ key }) => (isImpostor(key) ? key : []));
    if (impostors.length === 0) return transfer;
    const mark = 'signature' in transfer ? { impostors } : { isImpostor: true };
    marked.set(transfer, replaceEqualDeep(marked.get(transfer), { ...transfer, ...mark }));
    return marked.get(transfer) as Transfer;
  };
}
