import { t } from '@/i18n/t';
import { SIGNATURE_FEE } from '@/solana/order';
import { buildSolanaTransaction } from './buildSolanaTransaction';
import type { BuildRequest } from './checkSolanaOrder';
import { payerShortfall } from './payerShortfall';
import { isErr, isRentOfPayer, mapSolanaError, SendSolanaTransactionError, transactionFailure } from './solanaErrors';
import { rentFor, withFallback } from './withFallback';

const RENTED_BYTES = 128;

/**
 * Tries an order for the two shortfalls that the send screen can act on: `lamportsNeeded` and `rentNeeded`. Null for every
 * other result. Raises when it can't be built or simulated.
 */
export async function simulateSolanaTransferOrder(request: BuildRequest): Promise<SendSolanaTransactionError | null> {
  const { order, sender, solanaClients } = request;
  const { transaction, accountCost } = await buildSolanaTransaction(request);
  const { err, logs } = await withFallback('simulateTransaction', solanaClients, (client) =>
    client.simulateTransaction(transaction),
  );
  if (err === null) return null;

  // The account that isn't found is the payer's, who has no SOL.
  if (isRentOfPayer(err) || err === 'AccountNotFound') {
    const spent = SIGNATURE_FEE + (order.token ? accountCost : order.amount);
    return payerShortfall(sender, spent, solanaClients).catch(() => null);
  }
  if (isErr(err, 'InsufficientFundsForRent')) {
    const rentNeeded = await rentFor(RENTED_BYTES, solanaClients).catch(() => null);
    return rentNeeded ? new SendSolanaTransactionError(t('transfer.solana.error.title'), { rentNeeded, logs }) : null;
  }
  const error = mapSolanaError(transactionFailure(err, logs));
  return error instanceof SendSolanaTransactionError && error.lamportsNeeded ? error : null;
}
