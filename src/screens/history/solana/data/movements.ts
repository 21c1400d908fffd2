/*
 * Gives a movement its title in the history and turns it back into input for the send screen.
 * Neither function keeps state.
 */
import { t } from '@/i18n/t';
import type { SolanaSimpleTransferParams } from '@/navigation/params/transfer';
import { isSolanaAddress } from '@/solana/address';
import type { Movement } from '@/sync/history/solanaMovements';
import type { SolanaTransaction } from '@/sync/history/transactionRecords';

/**
 * Failure comes before direction, so a failed payment never reads as sent. SOL that arrives in a
 * minting transaction has no mint and is titled as received.
 */
export function titleOfMovement({ kind, mint }: Movement, { type, transactionError }: SolanaTransaction): string {
  if (transactionError !== null) return t('tx.failed');
  if (kind === 'out') return t('tx.sent');
  return t(mint && type === 'TOKEN_MINT' ? 'tx.tokenMint' : 'tx.received');
}

/** What "Send again" fills the send screen with. Null for what came in, and for tokens that were burnt. */
export const solanaPreviewToTransferParams = (
  { transfer, kind, to, amount, mint, isKept }: Movement,
  words: Pick<SolanaSimpleTransferParams, 'comment' | 'reference'>,
): SolanaSimpleTransferParams | null => {
  if (kind === 'in' || !isKept || !isSolanaAddress(to)) return null;
  // True where the money goes to the very account named in the transfer instead of to an owner's
  // address.
  const isTokenAccount = transfer.type === 'token' && transfer.data.toTokenAccount === to;
  return { target: to, isTokenAccount, amount: `${amount}`, token: mint, ...words };
};
