import { accountInUseAtom } from '@/core/appState/useScreenAccount';
import { Currency } from '@/core/money/assets';
import { rootStore } from '@/core/stores/rootStore';
import { chainNow } from '@/sync/blocks/chainClock';
import { queries } from '@/sync/cache/queries';
import { queryClient, touch } from '@/sync/cache/queryClient';
import { markAsMadeHere, type Owner } from '@/sync/exchange/marks';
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

/** An order whose answer was lost may have lapsed by then. */
const KEY_HOLDS_MS = 600_000;

/** Gives what makes orders. An input keeps its key until its order has come back, so that a second try makes no second one. */
export function createOrderMaker() {
  const keys = new Map<string, { idempotencyKey: string; madeAt: number }>();
  return async (input: OrderInput, owner: Owner, quillonID?: string): Promise<ChangellyTransaction> => {
    const request = { ...input, wallet: payoutWallet(input.toCurrency, owner), isTestnet: owner.isTestnet };
    const name = JSON.stringify(request);
    const known = keys.get(name);
    const isValid = !!known && chainNow() < known.madeAt + KEY_HOLDS_MS;
    const key = isValid ? known : { idempotencyKey: String(getRandomQueryId()), madeAt: chainNow() };
    keys.set(name, key);
    try {
      const { id } = await createChangellyTransaction({ ...request, idempotencyKey: key.idempotencyKey, quillonID });
      // Whoever has left the page still finds the order. Its wallet may have left the device, too: then nothing is kept.
      if (rootStore().get(accountInUseAtom)?.addressString === owner.wallet) markAsMadeHere(id, owner);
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
