import { Currency } from '@/core/money/assets';
import { queries } from '@/sync/cache/queries';
import { queryClient, touch } from '@/sync/cache/queryClient';
import type { Owner } from '@/sync/exchange/marks';
import type { ChangellyTransaction } from '@/sync/exchange/orderRecords';
import { getRandomQueryId } from '@/ton/contracts/queryId';
import {
  type CreateRequest,
  createChangellyTransaction,
  fetchChangellyTransactionDetails,
  resolveChangellyTransaction,
} from './client';

export type OrderInput = Pick<CreateRequest, 'fromCurrency' | 'toCurrency' | 'network' | 'amount'>;
export type OrderToClose = { transactionId: string; toCurrency: string };

function payoutWallet(toCurrency: string, { wallet, solanaAddress }: Owner): string {
  if (toCurrency !== Currency.Sol && toCurrency !== Currency.UsdcSol) return wallet;
  if (!solanaAddress) throw new Error('This wallet has no Solana address');
  return solanaAddress;
}

/** Also after a failure: it may be the answer alone that was lost. */
function readOrdersAgain({ wallet }: Owner): void {
  const lists = queryClient.getQueryCache().findAll({ queryKey: queries.changelly(wallet).transactions });
  for (const list of lists) void touch(list);
}

/** Gives what makes orders. An input keeps its key until its order has come back, so that a second try makes no second one. */
export function createOrderMaker() {
  const keys = new Map<string, string>();
  return async (input: OrderInput, owner: Owner, quillonID?: string): Promise<ChangellyTransaction> => {
    const request = { ...input, wallet: payoutWallet(input.toCurrency, owner), isTestnet: owner.isTestnet };
    const name = JSON.stringify(request);
    const idempotencyKey = keys.get(name) ?? String(getRandomQueryId());
    keys.set(name, idempotencyKey);
    try {
      const { id } = await createChangellyTransaction({ ...request, idempotencyKey, quillonID });
      const order = await fetchChangellyTransactionDetails({ transactionId: id });
      keys.delete(name);
      return order;
    } finally {
      readOrdersAgain(owner);
    }
  };
}

export async function closeOrder({ transactionId, toCurrency }: OrderToClose, owner: Owner): Promise<void> {
  const wallet = payoutWallet(toCurrency, owner);
  await resolveChangellyTransaction({ wallet, transactionId }).finally(() => readOrdersAgain(owner));
}
