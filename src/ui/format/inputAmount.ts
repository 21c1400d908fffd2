import { fromBnWithDecimals } from '@/core/money/amounts';
import { addSpaceSeparators, displaySeparator, groupDigits } from './digits';

const mostDigits = 16;

/** Not for typed text: shows an amount that the app puts into a field, such as the whole balance, to its last digit. */
export const amountToInput = (amount: bigint, decimals = 9): string =>
  addSpaceSeparators(fromBnWithDecimals(amount, decimals));

/**
 * What an amount field shows after a keystroke. A comma always reads as the decimal separator.
 *
 * Whole and fraction digits together stay within 16; `skipFormattingDecimals` lifts that for the fraction.
 * `previousText` is needed to delete a digit when the blank behind it is deleted.
 */
export function formatInputAmount(
  text: string,
  decimals: number,
  options: { skipFormattingDecimals?: boolean } = {},
  previousText?: string,
): string {
  const [whole = '', ...fractions] = deleteAcrossBlank(text, previousText)
    .replace(/[^\d,.]/g, '')
    .replaceAll(',', '.')
    .replace(/^0+/, '0')
    .replace(/^\.+/, '0.')
    .split('.');

  const shown = groupDigits(whole.slice(0, mostDigits));
  if (fractions.length === 0) return shown;
  const room = options.skipFormattingDecimals ? 255 : Math.max(0, mostDigits - whole.length);
  return shown + displaySeparator() + fractions.join('').slice(0, Math.min(decimals, room));
}

/** Deleting a blank between groups would change nothing: the digit in front of it goes instead. */
function deleteAcrossBlank(text: string, previousText?: string): string {
  if (previousText?.length !== text.length + 1) return text;
  let at = 0;
  while (previousText[at] === text[at]) at++;
  return at > 0 && previousText[at] === ' ' ? text.slice(0, at - 1) + text.slice(at) : text;
}
