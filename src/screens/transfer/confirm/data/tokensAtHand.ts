import { backoff } from '@/core/calls/backoff';
import { tonClient } from '@/sync/chain/clients';
import type { Cell } from '@/ton/cell/Cell';
import { newestTransactions } from '@/ton/client/newestTransactions';
import type { TonClient4 } from '@/ton/client/TonClient4';
import { readJettonSpending } from '@/ton/contracts/jettonTransfer';
import { tryFetchJettonWallet } from '@/ton/jettonMethods';
import type { Message } from '@/ton/tlb/message';
import type { LoadedOrderMessage, LoadedToken, LoadedTransfer } from './loadedTransfer';
import { onceEach } from './onceEach';

/**
 * The same transfer with the tokens that its wallet can spend at `block`. A jetton wallet sends back a transfer that it
 * can't cover, after the wallet's own transaction has made it count as sent.
 */
export async function withTokensAtHand(
  transfer: LoadedTransfer,
  block: number,
  signal: AbortSignal,
): Promise<LoadedTransfer> {
  const { account, network, messages } = transfer;
  const client = tonClient(network);
  const read = <Value>(ask: () => Promise<Value>) => backoff('transfer-tokens', ask, { signal });
  const sentBy = onceEach((wallet) =>
    read(async () => (await newestTransactions(client, block, wallet)).flatMap(({ outMessages }) => outMessages)),
  );
  const balanceOf = onceEach(async (jettonWallet) => {
    const sent = await sentBy(account.address);
    const token = messages.find(({ token }) => token?.wallet.equals(jettonWallet))!.token!;
    return read(() => spendable(client, block, token, sent));
  });

  const withBalance = async (message: LoadedOrderMessage): Promise<LoadedOrderMessage> => {
    const { token, addr } = message;
    // A share that is yet to be claimed isn't on the chain.
    if (!token || token.isNft || !addr.active || token.transfer?.customPayload) return message;
    return { ...message, token: { ...token, balance: await balanceOf(token.wallet) } };
  };
  return { ...transfer, messages: await Promise.all(messages.map(withBalance)) };
}

/** A transfer or burn that has left the wallet may reach its jetton wallet only some blocks later. */
async function spendable(client: TonClient4, block: number, token: LoadedToken, sent: Message[]): Promise<bigint> {
  const [data, { account }] = await Promise.all([
    tryFetchJettonWallet(client, block, token.wallet),
    client.getAccountLite(block, token.wallet),
  ]);
  const seenLt = BigInt(account.last?.lt ?? 0);
  // The last one that could be read stands.
  let balance = data?.balance ?? token.balance;
  for (const { info, body } of sent) {
    if (info.type !== 'internal' || !info.dest.equals(token.wallet) || info.createdLt < seenLt) continue;
    const amount = amountTaken(body);
    if (amount <= balance) balance -= amount;
  }
  return balance;
}

function amountTaken(body: Cell): bigint {
  try {
    const spending = readJettonSpending(body);
    // What a time lock held has left the balance long before.
    return spending && spending.kind !== 'usdeWithdrawal' ? spending.amount : 0n;
  } catch {
    return 0n;
  }
}
