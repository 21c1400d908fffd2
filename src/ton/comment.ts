import { beginCell } from './cell/Builder';
import type { Cell } from './cell/Cell';

/** Body of a message that carries a text. */
export const commentBody = (text: string): Cell => beginCell().storeUint(0, 32).storeStringTail(text).endCell();

/** The text of a message body, or null when it carries none. */
export function readComment(body: Cell): string | null {
  if (body.isExotic || body.bitLength < 32) return null;
  const slice = body.beginParse();
  if (slice.loadUint(32) !== 0) return null;
  try {
    return slice.loadStringTail();
  } catch {
    return null;
  }
}
