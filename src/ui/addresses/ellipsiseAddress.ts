export interface EllipsisOptions {
  /** How many characters stay at the head, and at the tail. */
  start?: number;
  end?: number;
}

export const ellipsiseAddress = (text: string, { start = 10, end = 6 }: EllipsisOptions = {}): string =>
  `${text.slice(0, start)}...${text.slice(text.length - end)}`;
