import { beginCell } from '@/ton/cell/Builder';
import type { Cell } from '@/ton/cell/Cell';
import { safeSign } from '@/ton/keys/sign';

/**
 * The answer to "sign": a cell with the 64 bytes. What is signed is a cell around the page's two, or a page could pass off
 * a domain key's certificate as its payload.
 */
export function signMessage(textCell: Cell, payloadCell: Cell, secretKey: Uint8Array): Cell {
  const message = beginCell().storeRef(textCell).storeRef(payloadCell).endCell();
  return beginCell().storeBytes(safeSign(message, secretKey)).endCell();
}
