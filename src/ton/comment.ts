import { concatBytes, utf8 } from './bytes';
import { beginCell } from './cell/Builder';
import type { Cell } from './cell/Cell';

/** Body of a message that carries a text. */
export const commentBody = (text: string): Cell => beginCell().storeUint(0, 32).storeStringTail(text).endCell();

/** The text of a message body, or null when it carries none. */
export function readComment(body: Cell): string | null {
  if (body.bitLength < 32 || body.isExotic || body.beginParse().loadUint(32) !== 0) return null;
  const parts: Uint8Array[] = [];
  for (let cell: Cell | undefined = body; cell; cell = cell.refs[0]) {
    if (cell.isExotic || cell.refs.length > 1) return null;
    parts.push(cell.beginParse().loadBytes(cell.bitLength >>> 3));
  }
  // Decoded as a whole: a cell may end in the middle of a letter.
  return utf8.decode(concatBytes(...parts).subarray(4));
}

/** Whether a payload is something to act on, neither a text nor empty. */
export const isCall = (payload: Cell): boolean =>
  payload.bitLength + payload.refs.length > 0 && readComment(payload) === null;
