import { t } from '@/i18n/t';
import type { SolanaSimpleTransferParams } from '@/navigation/params/transfer';
import { isSolanaAddress } from '@/solana/address';
import { isUSDCTransaction } from '@/sync/history/feeds';
import { type Movement, type MovementType, movementsOf } from '@/sync/history/solanaMovements';
import type { SolanaTransaction } from '@/sync/history/transactionRecords';

/**
 * The history of both chains shows the owner's USDC, else SOL, and tokens that the owner has sent. Anybody can have other
 * tokens arrive.
 */
export function typeInJointHistory(transaction: SolanaTransaction, owner: string): MovementType {
  const tokens = movementsOf(transaction, owner, 'token');
  const isSent = tokens.some(({ kind }) => kind === 'out') && movementsOf(transaction, owner, 'native').length === 0;
  return isSent || (tokens.length > 0 && isUSDCTransaction(transaction)) ? 'token' : 'native';
}

export function titleOfMovement({ kind, mint }: Movement, { type, transactionError }: SolanaTransaction): string {
  if (transactionError !== null) return t('tx.failed');
  if (kind === 'out') return t('tx.sent');
  return t(mint && type === 'TOKEN_MINT' ? 'tx.tokenMint' : 'tx.received');
}

/** What "Send again" fills the send screen with. Null for what came in, and for tokens that were burnt. */
export const solanaPreviewToTransferParams = ({
  kind,
  to,
  amount,
  mint,
}: Movement): SolanaSimpleTransferParams | null =>
  kind === 'out' && isSolanaAddress(to) ? { target: to, amount: `${amount}`, token: mint } : null;
