import { t } from '@/i18n/t';
import { NATIVE_DISPLAY_SYMBOL } from '@/ui/format/currency';
import { isolateSuffix } from '@/ui/format/isolate';
import { valueText } from '@/ui/format/valueText';

/** With every digit. */
export const coinsText = (value: bigint): string => `${valueText({ value }).join('')} ${NATIVE_DISPLAY_SYMBOL}`;

type Unit = { symbol: string | null; decimals?: number | null };

/** An amount of a token or an extra currency. Decimals are never guessed: without the unit, base units are shown. */
export function unitsText(value: bigint, unit: Unit | null | undefined, precision?: number): string {
  const digits = valueText({ value, decimals: unit ? unit.decimals : 0, precision }).join('');
  const name = unit ? unit.symbol : t('transfer.baseUnits');
  return name ? isolateSuffix(digits, ` ${name}`).join('') : digits;
}
