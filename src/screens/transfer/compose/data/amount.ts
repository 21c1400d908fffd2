import { parseAmountToBn } from '@/core/money/amounts';
import { t } from '@/i18n/t';
import type { SimpleTransferParams } from '@/navigation/params/transfer';
import type { AssetPrice } from '@/sync/prices/prices';
import { fiatAmountText } from '@/ui/format/fiat';
import { amountToInput } from '@/ui/format/inputAmount';
import type { SentAsset } from './sentAsset';

const BILLION = 1_000_000_000n;

/** The route's amount as the field shows it. `decimals` are the asset's, once they are known. */
export function initialAmountText({ amount, unknownDecimals }: SimpleTransferParams, decimals?: number): string {
  if (!amount) return '';
  if (!unknownDecimals) return amountToInput(amount);
  return decimals === undefined || amount % BILLION !== 0n ? '' : amountToInput(amount / BILLION, decimals);
}

/** In the asset's smallest units. Null for a text that is no amount of it. */
export function parseAmount(text: string, decimals: number): bigint | null {
  // The parser cuts a fraction off where there are no decimals.
  if (text === '' || (decimals === 0 && /[.,].*[1-9]/.test(text))) return null;
  try {
    const amount = parseAmountToBn(text, decimals);
    return amount < 0n ? null : amount;
  } catch {
    return null;
  }
}

export function amountErrorOf(text: string, { type, decimals, balance }: SentAsset): string | undefined {
  if (text === '') return undefined;
  const amount = parseAmount(text, decimals);
  if (amount === null) return t('transfer.error.invalidAmount');
  if (balance !== undefined && amount > balance) return t('transfer.error.notEnoughCoins');
  return amount === 0n && type === 'jetton' ? t('transfer.error.zeroCoins') : undefined;
}

/** What nanotons are worth. Undefined for none, and without a price. */
export const worthText = (amount: bigint | null, { price }: AssetPrice, currency: string): string | undefined =>
  (amount && fiatAmountText(amount, price, currency)) || undefined;
