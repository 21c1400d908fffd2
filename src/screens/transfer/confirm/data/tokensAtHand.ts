import { backoff } from '@/core/calls/backoff';
import { tonClient } from '@/sync/chain/clients';
import type { Address } from '@/ton/address';
import { fromBase64 } from '@/ton/bytes';
import type { TonClient4 } from '@/ton/client/TonClient4';
import { readJettonTransfer } from '@/ton/contracts/jettonTransfer';
import { tryFetchJettonWallet } from '@/ton/jettonMethods';
import type { Message } from '@/ton/tlb/message';
import type { LoadedTransfer } from './loadedTransfer';

type Spending = Pick<LoadedTransfer, 'network' | 'messages'> & { account: { address: Address } };

/**
 * The same transfer with the tokens that its wallet can spend at `block`. A jetton wallet sends back a transfer that it
 * can't cover, after the wallet's own transaction has made it count as sent.
 */
export async function withTokensAtHand<Transfer extends Spending>(
  transfer: Transfer,
  block: number,
  signal: AbortSignal,
): Promise<Transfer> {
  const { account, network, messages } = transfer;
  // A share that is yet to be claimed isn't on the chain.
  const held = messages.filter(({ token, addr }) => token && addr.active && !token.transfer.customPayload);
  if (held.length === 0) return transfer;

  const client = tonClient(network);
  const read = <Value>(ask: () => Promise<Value>) => backoff('transfer-tokens', ask, { signal });
  const sent = await read(() => lastSent(client, block, account.address));
  const balances = new Map<string, bigint>();
  for (const { addr } of held) {
    const key = addr.address.toRawString();
    if (!balances.has(key)) balances.set(key, await read(() => spendable(client, block, addr.address, sent)));
  }
  return {
    ...transfer,
    messages: messages.map((message) => {
      const balance = held.includes(message) ? balances.get(message.addr.address.toRawString()) : undefined;
      return message.token && balance !== undefined ? { ...message, token: { ...message.token, balance } } : message;
    }),
  };
}

/** What left a wallet in its newest page of transactions. */
async function lastSent(client: TonClient4, block: number, wallet: Address): Promise<Message[]> {
  const { last } = (await client.getAccountLite(block, wallet)).account;
  const page = last ? await client.getAccountTransactions(wallet, BigInt(last.lt), fromBase64(last.hash)) : [];
  return page.flatMap(({ tx }) => tx.outMessages);
}

/** A transfer that has left the wallet may reach its jetton wallet only some blocks later. */
async function spendable(client: TonClient4, block: number, jettonWallet: Address, sent: Message[]): Promise<bigint> {
  const [data, { account }] = await Promise.all([
    tryFetchJettonWallet(client, block, jettonWallet),
    client.getAccountLite(block, jettonWallet),
  ]);
  const seenLt = BigInt(account.last?.lt ?? 0);
  let balance = data?.balance ?? 0n;
  for (const { info, body } of sent) {
    if (info.type !== 'internal' || !info.dest.equals(jettonWallet) || info.createdLt < seenLt) continue;
    const amount = readJettonTransfer(body)?.amount ?? 0n;
    if (amount <= balance) balance -= amount;
  }
  return balance;
}
