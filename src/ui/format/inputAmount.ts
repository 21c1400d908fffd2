import { fromBnWithDecimals } from '@/core/money/amounts';
import { addSpaceSeparators, displaySeparator, groupDigits } from './digits';

const mostDigits = 16;

/** Not for typed text: shows an amount that the app puts into a field, such as the whole balance, to its last digit. */
export const amountToInput = (amount: bigint, decimals = 9): string =>
  addSpaceSeparators(fromBnWithDecimals(amount, decimals));

/**
 * What an amount field shows after a change of its text. In what is typed, a comma always reads as the decimal separator.
 * What is pasted means what it says, or leaves the field as it was; only `previousText` tells the two apart.
 *
 * Whole and fraction digits together stay within 16; `skipFormattingDecimals` lifts that for the fraction.
 */
export function formatInputAmount(
  text: string,
  decimals: number,
  options: { skipFormattingDecimals?: boolean } = {},
  previousText?: string,
): string {
  const entered = readEntered(text, previousText);
  if (entered === null) return previousText ?? '';
  const [whole = '', ...fractions] = entered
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

/**
 * A field's new text, in Latin digits. If more than one character came at once, it is the plain text of the amount that
 * they make, or null where they make none, or may mean two.
 */
export function readEntered(text: string, previousText = text): string | null {
  const latin = text.replace(/(?!\d)\p{Nd}/gu, latinDigit).replaceAll('٫', '.');
  let start = 0;
  while (start < latin.length && latin[start] === previousText[start]) start++;
  let kept = 0;
  while (
    kept < Math.min(latin.length, previousText.length) - start &&
    latin.at(-1 - kept) === previousText.at(-1 - kept)
  )
    kept++;

  const end = latin.length - kept;
  const replaced = previousText.slice(start, previousText.length - kept);
  if (end === start) return latin;
  // Nobody types a separator in a blank's place: "1,234.5" was pasted over "1 234.5".
  if (end - start === 1 && replaced !== ' ') return latin;
  // The old text's blanks no longer stand between groups of three.
  const [before, behind] = [latin.slice(0, start), latin.slice(end)].map((part) => part.replaceAll(' ', ''));
  return readAmount(latin) ?? readAmount(before + latin.slice(start, end) + behind);
}

/** Digits stand in runs of ten, from 0 to 9. */
function latinDigit(digit: string): string {
  const code = digit.codePointAt(0)!;
  let value = 0;
  while (/\p{Nd}/u.test(String.fromCodePoint(code - value - 1))) value++;
  return `${value % 10}`;
}

const amountForm = /^\p{Sc}?([\d.,\s'’٬]+)([^\d\s.,]*)$/u;
/** A currency's sign or ticker. A word in small letters may be "million". */
const unitForm = /^$|^\p{Sc}$|[A-Z]{3}/u;
const grouped = /^\d{1,3}([.,\s'’٬])\d{3}(?:\1\d{3})*$/;

/** The plain text of an amount that somebody else has written. Null for what is none, and for what may mean two. */
function readAmount(text: string): string | null {
  const [, written = '', unit = ''] = amountForm.exec(text.trim()) ?? [];
  const number = written.trim();
  const marks = number.replace(/[^.,]/g, '');
  const last = marks.at(-1);
  if (marks.length === 1 && last !== displaySeparator() && /^[1-9]\d{0,2}[.,]\d{3}$/.test(number)) return null;

  const hasFraction = last !== undefined && marks.indexOf(last) === marks.length - 1;
  const point = hasFraction ? number.lastIndexOf(last) : number.length;
  const [whole, fraction] = [number.slice(0, point), number.slice(point + 1)];
  const digits = whole.replace(/\D/g, '');
  const isAmount =
    unitForm.test(unit) &&
    (digits === whole || grouped.test(whole)) &&
    /^\d*$/.test(fraction) &&
    digits + fraction !== '';
  return isAmount && digits.length <= mostDigits ? digits + (hasFraction ? `.${fraction}` : '') : null;
}
