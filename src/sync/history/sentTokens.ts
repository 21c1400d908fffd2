import { useAtomValue } from 'jotai';
import { z } from 'zod';
import { tolerantRecord } from '@/core/service/schemas';
import { persistedAtom } from '@/core/stores/persistedAtom';
import { rootStore } from '@/core/stores/rootStore';
import { sharedStoragePersistence } from '@/core/stores/storage';
import type { Address } from '@/ton/address';
import { toBase64, toUrlSafe } from '@/ton/bytes';
import { newestTransactions } from '@/ton/client/newestTransactions';
import type { TonClient4 } from '@/ton/client/TonClient4';
import { readJettonSpending } from '@/ton/contracts/jettonTransfer';
import type { Message } from '@/ton/tlb/message';
import type { Transaction } from '@/ton/tlb/transaction';
import type { PendingTransaction } from '../transfers/pendingRecords';
import { findReturned } from './returned';
import type { StoredMessage } from './transactionRecords';

// A recipient's jetton wallet can refuse tokens. The owner's jetton wallet has them back then, and tells nobody.

const sentTokensSchema = z.object({
  /** Logical time of the wallet's transaction. */
  lt: z.string(),
  /** Absent until the jetton wallets have been asked. */
  refused: z
    .array(
      z.object({
        /** Of the message, among all of the transaction's. */
        index: z.number(),
        /** Of the jetton wallet's transaction, in URL-safe Base64. */
        transferHash: z.string(),
      }),
    )
    .optional(),
});
export type SentTokens = z.infer<typeof sentTokensSchema>;
type Refused = NonNullable<SentTokens['refused']>;

/** Later ones push out the oldest. */
const MOST_KEPT = 100;

/** By the wallet in the network's friendly form: payments of tokens that may yet come back, and those that did. */
export const sentTokensAtom = persistedAtom(
  sharedStoragePersistence,
  'sentTokens',
  tolerantRecord(z.array(sentTokensSchema)),
  {},
);

const change = (owner: string, update: (sent: SentTokens[]) => SentTokens[]) =>
  rootStore().set(sentTokensAtom, ({ [owner]: sent = [], ...others }) => {
    const next = update(sent).slice(-MOST_KEPT);
    return next.length > 0 ? { ...others, [owner]: next } : others;
  });

/** From now on it is known that this transaction may have tokens come back, also after a restart. */
export const expectReturn = (owner: string, lt: string): void =>
  change(owner, (sent) => (sent.some((one) => one.lt === lt) ? sent : [...sent, { lt }]));

/** The wallet may have left the device by now: then nothing is kept. */
export const settleReturn = (owner: string, lt: string, refused: Refused): void =>
  change(owner, (sent) => sent.flatMap((one) => (one.lt !== lt ? one : refused.length > 0 ? { lt, refused } : [])));

/**
 * What has become of a payment that the history doesn't show yet. Messages may not have left, and tokens may have come back:
 * `inPart` is "1/2" if one of two has arrived.
 */
export function useArrival(record: PendingTransaction, owner: string): { hasFailed: boolean; inPart?: string } {
  const { lt, body, messageCount = 1, missing = 0 } = record;
  const sent = useAtomValue(sentTokensAtom)[owner];
  const isOfTokens = body?.type === 'token' || body?.type === 'batch';
  const refused = (isOfTokens && sent?.find((one) => one.lt === `${lt}`)?.refused?.length) || 0;
  const arrived = messageCount - missing - refused;
  // Beside a single payment of tokens there is only the one to the relay.
  if (refused > 0 && (body?.type === 'token' || arrived <= 0)) return { hasFailed: true };
  return { hasFailed: false, inPart: arrived < messageCount ? `${arrived}/${messageCount}` : undefined };
}

const asStored = ({ info, body }: Message): StoredMessage => ({
  info: info.type === 'internal' ? { type: info.type, dest: `${info.dest}`, value: `${info.value.coins}` } : info,
  body: body.toBase64(),
});

function asEntry({ lt, now: time, inMessage, outMessages }: Transaction) {
  const info = inMessage?.info.type === 'internal' ? inMessage.info : null;
  return {
    lt: `${lt}`,
    time,
    parsed: { resolvedAddress: `${info?.src ?? ''}`, bounced: info?.bounced ?? false },
    inMessage: inMessage && asStored(inMessage),
    outMessages: outMessages.map(asStored),
  };
}

/** The jetton wallet that a message orders to give tokens. */
function payerOf({ info, body }: Message): Address[] {
  try {
    return info.type === 'internal' && readJettonSpending(body) ? [info.dest] : [];
  } catch {
    return [];
  }
}

/** Transactions of one account. After more than that nobody looks. */
const MOST_READ = 1000;

/** What an account has done since then, the latest first. Raises while the account or a server hasn't got there. */
async function readSince(client: TonClient4, block: number, account: Address, since: bigint): Promise<Transaction[]> {
  const read = await newestTransactions(client, block, account);
  if (read[0] && read[0].lt < since) throw new Error('Too early to tell');
  let oldest = read.at(-1);
  while (oldest && oldest.prevTransactionLt >= since && read.length < MOST_READ) {
    const page = await client.getAccountTransactions(account, oldest.prevTransactionLt, oldest.prevTransactionHash);
    if (page.length === 0) throw new Error('The history ends too early');
    read.push(...page.map(({ tx }) => tx));
    oldest = read.at(-1);
  }
  return read;
}

/** What came back of the tokens that a transaction of the wallet has sent. Raises when that can't be told yet. */
export async function readRefused(client: TonClient4, wallet: Address, sentLt: string): Promise<Refused> {
  const { seqno } = await client.getNewestBlock();
  const since = BigInt(sentLt);
  const history = await readSince(client, seqno, wallet, since);
  const sent = history.find(({ lt }) => lt === since);
  if (!sent && history.length < MOST_READ) throw new Error('The payment is missing');
  const payers = new Map(sent?.outMessages.flatMap(payerOf).map((payer) => [payer.toRawString(), payer]));
  const pages = await Promise.all([...payers.values()].map((payer) => readSince(client, seqno, payer, since)));
  return pages.flatMap((page) => {
    const returned = findReturned(page.map(asEntry));
    return page.flatMap(({ lt, hash, inMessage, description }) => {
      // One that fails sends nothing. The owner's wallet is told, but the history may be late.
      const hasFailed = returned.has(`${lt}`) || (description.type === 'generic' && description.aborted);
      const order = hasFailed && inMessage?.info.type === 'internal' ? inMessage.info : null;
      const isOf = ({ info }: Message) => info.type === 'internal' && info.createdLt === order?.createdLt;
      const index = order?.src?.equals(wallet) ? sent!.outMessages.findIndex(isOf) : -1;
      return index < 0 ? [] : { index, transferHash: toUrlSafe(toBase64(hash)) };
    });
  });
}
