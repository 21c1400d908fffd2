/*
 * Converts between the route's amount and the field's text, and names what is wrong with a typed
 * amount.
 */
import { parseAmount } from '@/core/money/amounts';
import { t } from '@/i18n/t';
import type { SimpleTransferParams } from '@/navigation/params/transfer';
import { amountToInput } from '@/ui/format/inputAmount';
import type { SentAsset } from './sentAsset';

const BILLION = 1_000_000_000n;

/** The route's amount as the field shows it. `decimals` are the asset's, once they are known. */
export function initialAmountText({ amount, unknownDecimals }: SimpleTransferParams, decimals?: number): string {
  // Covers a missing amount and a zero alike.
  if (!amount) return '';
  if (!unknownDecimals) return amountToInput(amount);
  // Such an amount is scaled up by a billion. 1_500_000_000 leaves a remainder of 500_000_000, so
  // the field stays empty rather than show a rounded value.
  return decimals === undefined || amount % BILLION !== 0n ? '' : amountToInput(amount / BILLION, decimals);
}

export function amountErrorOf(text: string, { type, decimals, balance }: SentAsset): string | undefined {
  if (text === '') return undefined;
  const amount = parseAmount(text, decimals);
  if (amount === null) return t('transfer.error.invalidAmount');
  // While the balance is unread this check is skipped, and `buildOrder` gives no order in that
  // state.
  if (balance !== undefined && amount > balance) return t('transfer.error.notEnoughCoins');
  // Zero is an error for jettons alone.
  return amount === 0n && type === 'jetton' ? t('transfer.error.zeroCoins') : undefined;
}
