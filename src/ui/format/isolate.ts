/** Letters that are written from right to left, and the controls that ask for it. */
const rightToLeft =
  /[\u0590-\u08ff\u200f\u202b\u202e\u2067\ufb1d-\ufdff\ufe70-\ufefc\u{10800}-\u{10fff}\u{1e800}-\u{1efff}]/u;

/**
 * A number and the stranger's text that follows it, so that they are drawn in this order. Left alone, a Hebrew symbol
 * turns the whole line around, and with it the groups of digits. Other texts come back as they are.
 */
export function isolateSuffix(number: string, suffix = ''): [number: string, suffix: string] {
  if (!rightToLeft.test(suffix)) return [number, suffix];
  // The mark sets the line's direction: phones have no style for that in common.
  return [`\u200e${number}`, suffix.replace(/^(\s*)(.*)$/s, '\u200e$1\u2068$2\u2069')];
}

/**
 * A stranger's text in the order in which it is signed and sent. Controls can turn it around: an exchange would book the
 * payment to "321", where the user has read their own memo, "123".
 */
export const asWritten = (text: string): string => text.replace(/[\u061c\u200e\u200f\u202a-\u202e\u2066-\u2069]/g, '');
