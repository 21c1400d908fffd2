export interface EllipsisOptions {
  /** How many characters stay at the head, and at the tail. */
  start?: number;
  end?: number;
}

/** Keeps a text whole that would get no shorter, such as a domain. */
export const ellipsiseAddress = (text: string, { start = 10, end = 6 }: EllipsisOptions = {}): string =>
  text.length <= start + end + 3 ? text : `${text.slice(0, start)}...${text.slice(text.length - end)}`;

/** For an address in text that wraps: a hyphen at the end of a line would look as if it had been added. */
export const withFirmHyphens = (address: string): string => address.replaceAll('-', '\u2011');
