import { type TextKey, t } from '@/i18n/t';
import type { JettonMasterState } from '@/sync/jettons/masterState';
import type { OperationText } from '@/sync/transfers/resolveOperation';
import type { Address } from '@/ton/address';
import { NATIVE_DISPLAY_SYMBOL } from './currency';
import { addSpaceSeparators } from './digits';
import { isolateSuffix } from './isolate';
import { valueText } from './valueText';

export interface TokenAmount {
  master: Address;
  /** Null when nobody describes the jetton. */
  content: JettonMasterState | null;
  /** In base units. */
  amount: bigint;
}

/** With every digit, for a text that names the unit itself. Without `decimals`, the value is in nanotons. */
export const numberText = (value: bigint, decimals?: number): string => valueText({ value, decimals }).join('');

/** With every digit. */
export const coinsText = (value: bigint): string => `${numberText(value)} ${NATIVE_DISPLAY_SYMBOL}`;

type Unit = { symbol: string | null; decimals?: number | null };

/** An amount of a token or an extra currency. Decimals are never guessed: without the unit, base units are shown. */
export function unitsText(value: bigint, unit: Unit | null | undefined, precision?: number): string {
  const digits = valueText({ value, decimals: unit ? unit.decimals : 0, precision }).join('');
  const name = unit ? unit.symbol : t('transfer.baseUnits');
  return name ? isolateSuffix(digits, ` ${name}`).join('') : digits;
}

/** `unit` is missing for one that the owner's list doesn't name. */
export const extraCurrencyText = (id: string, amount: bigint, unit: Unit | undefined): string =>
  unitsText(amount, unit) + (unit ? '' : ` (#${id})`);

/** Nanotons, or what a relay takes for paying those: an amount for each token. */
export type Fee = bigint | readonly { amount: bigint; unit: Unit | null | undefined }[];

/** Every screen writes its fees by this, so that a form and its confirmation show one fee. */
export const feeText = (fee: Fee): string =>
  typeof fee === 'bigint' ? coinsText(fee) : fee.map(({ amount, unit }) => unitsText(amount, unit)).join(' + ');

/** What a message does, in words. */
export function operationText({ res, options = {} }: OperationText): string {
  const amounts = Object.entries(options).map(([slot, amount]) => [slot, addSpaceSeparators(amount)]);
  return t(res as TextKey, Object.fromEntries(amounts));
}
