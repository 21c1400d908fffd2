import { t } from '@/i18n/t';
import { SendSolanaTransactionError } from './solanaErrors';
import { solText } from './solText';

/** Raises when new token accounts cost more than the user has read: one that was there may have been closed since. */
export function refuseUnread(rent: bigint, agreedRent = rent): void {
  if (rent <= agreedRent) return;
  throw new SendSolanaTransactionError(`${t('txPreview.blockchainFee')}: +${solText(rent - agreedRent)}`);
}
