import { abs } from '@/core/money/amounts';
import type { Network } from '@/core/network';
import { t } from '@/i18n/t';
import { shortenAddress } from '@/solana/address';
import type { PendingSolanaTransaction, PendingTransaction } from '@/sync/transfers/pendingRecords';
import { ellipsiseAddress } from '../addresses/ellipsiseAddress';
import { coinsText, unitsText } from '../format/amountTexts';

/** Amount and recipient, for a notice that may come while another payment is on the screen. */
export function paymentText(
  { amount, address, bounceable, body }: Pick<PendingTransaction, 'amount' | 'address' | 'bounceable' | 'body'>,
  { isTestnet }: Network,
): string {
  const paid = body?.type === 'token' ? unitsText(body.amount, body.jetton) : coinsText(abs(amount));
  if (!address) return `${t('tx.batch')}: ${paid}`;
  const recipient = ellipsiseAddress(address.toString({ testOnly: isTestnet, bounceable }), { start: 4, end: 4 });
  return t('transfer.outcome.payment', { amount: paid, recipient });
}

/** Undefined for what a web app has built: its record says no amount. */
export function solanaPaymentText(
  record: Pick<Extract<PendingSolanaTransaction, { type: 'tx' }>, 'type' | 'tx'> | { type: 'instructions' },
): string | undefined {
  if (record.type !== 'tx') return undefined;
  const { amount, token, target } = record.tx;
  const unit = token ?? { symbol: 'SOL', decimals: 9 };
  return t('transfer.outcome.payment', { amount: unitsText(amount, unit), recipient: shortenAddress(target) });
}
