/*
 * Turns an order into an unsigned transaction: it checks the order, takes a recent blockhash and
 * compiles both into bytes. The blockhash is returned along with the transaction that was built on
 * it.
 */
import { t } from '@/i18n/t';
import { MAX_TRANSACTION_BYTES, type WireTransaction } from '@/solana/order';
import type { Blockhash } from '@/solana/rpc';
import { type BuildRequest, type CheckedOrder, checkSolanaOrder } from './checkSolanaOrder';
import { SendSolanaTransactionError } from './solanaErrors';
import { fetchKit, latestBlockhash } from './withFallback';

export interface BuiltTransaction extends Pick<CheckedOrder, 'isATA' | 'accountCost'> {
  /** Unsigned. */
  transaction: WireTransaction;
  lastBlockHash: Blockhash;
}

/** The transaction that carries out an order. Raises for one that must not be paid, as `checkSolanaOrder` has it. */
export async function buildSolanaTransaction(request: BuildRequest): Promise<BuiltTransaction> {
  const { order, sender, solanaClients: nodes } = request;
  const kit = await fetchKit();
  // The check comes before the blockhash, which is valid for a limited time only, so none of that
  // time goes into the check.
  const { token, destination, isATA, accountCost } = await checkSolanaOrder(request);
  // Rent above 0 means that the recipient's token account is missing; naming its owner has the
  // transaction make it.
  const newOwner = accountCost > 0n ? order.target : undefined;
  const lastBlockHash = await latestBlockhash(nodes);
  const transaction = kit.compileTransfer({ ...order, token, sender, destination, newOwner }, lastBlockHash.blockhash);
  if (transaction.length > MAX_TRANSACTION_BYTES) {
    throw new SendSolanaTransactionError(t('transfer.solana.error.transactionTooLarge'));
  }
  return { transaction, lastBlockHash, isATA, accountCost };
}
