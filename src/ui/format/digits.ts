import { decimalSeparator } from '@/platform/locale';

/** What the app puts before the fraction of every amount it shows. */
export const displaySeparator = () => (decimalSeparator() === ',' ? ',' : '.');

/** Puts a blank between each three digits, counted from the end. */
export const groupDigits = (digits: string) => digits.replace(/\B(?=(\d{3})+$)/g, ' ');

/** A decimal text with a "." separator as people read it: whole digits in groups, the display separator. */
export function addSpaceSeparators(text: string): string {
  const [whole = '', ...fraction] = text.split('.');
  return [groupDigits(whole), ...fraction].join(displaySeparator());
}
