const DIGITS = '0123456789ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz#$%*+,-.:;=?@[]^_{|}~';

/** Whether a text can be decoded: its first digit counts the rows and columns, which take two digits for each cell. */
export function isBlurhash(text: string): boolean {
  const size = DIGITS.indexOf(text.charAt(0));
  const cells = (Math.floor(size / 9) + 1) * ((size % 9) + 1);
  return text.length === 4 + 2 * cells && [...text].every((digit) => DIGITS.includes(digit));
}
