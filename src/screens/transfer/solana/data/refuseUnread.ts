import { t } from '@/i18n/t';
import { SIGNATURE_FEE } from '@/solana/order';
import { SendSolanaTransactionError } from './solanaErrors';
import { solText } from './solText';

/**
 * Raises when new token accounts cost more than the user has read: one that was there may have been closed since. Without
 * `agreedRent`, no fee has been read at all.
 */
export function refuseUnread(rent: bigint, agreedRent: bigint | undefined): void {
  const unread = agreedRent === undefined ? rent + SIGNATURE_FEE : rent - agreedRent;
  if (unread <= 0n) return;
  throw new SendSolanaTransactionError(`${t('txPreview.blockchainFee')}: +${solText(unread)}`);
}
