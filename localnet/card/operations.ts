/*
 * Builds and reads the bodies of the messages that top up a card account or change its limits.
 * Both directions share one layout: a 32-bit operation number, 64 bits written as zero and skipped
 * on reading, then the coin amounts. A reader gives null for a body that doesn't fit, so deposits
 * can be told from other messages without a check beforehand.
 */
import { beginCell } from '@/ton/cell/Builder';
import type { Cell } from '@/ton/cell/Cell';
import type { Slice } from '@/ton/cell/Slice';
import { readComment } from '@/ton/comment';
import type { Message } from '@/ton/tlb/message';
import type { Account } from './users';

export const TOP_UP_COMMENT = 'Top Up';
const TOP_UP = 0x59da2019;
const CHANGE_LIMITS = 0x2bc69c40;

type Limits = Account['limits'];

const begin = (operation: number) => beginCell().storeUint(operation, 32).storeUint(0, 64);

export const topUpBody = (amount: bigint): Cell => begin(TOP_UP).storeCoins(amount).endCell();

export const limitsBody = ({ onetime, daily, monthly }: Limits): Cell =>
  begin(CHANGE_LIMITS).storeCoins(onetime).storeCoins(daily).storeCoins(monthly).endCell();

function read<T>(body: Cell, operation: number, fields: (slice: Slice) => T): T | null {
  try {
    const slice = body.beginParse();
    return slice.loadUint(32) === operation ? fields(slice.skip(64)) : null;
  } catch {
    // A body too short for its fields makes the slice throw; that counts as another operation.
    return null;
  }
}

export const readLimits = (body: Cell): Limits | null =>
  read(body, CHANGE_LIMITS, (slice) => ({
    onetime: slice.loadCoins(),
    daily: slice.loadCoins(),
    monthly: slice.loadCoins(),
  }));

/** The coins that a message adds to an account, or null if it is no deposit. The oldest contract needs no comment. */
export function depositOf({ contract }: Account, { info, body }: Message): bigint | null {
  if (info.type !== 'internal' || info.bounced) return null;
  const { coins } = info.value;
  if (readComment(body) === TOP_UP_COMMENT || (contract === 'ton.card.v7' && body.bitLength === 0)) return coins;
  const amount = read(body, TOP_UP, (slice) => slice.loadCoins());
  // The body may name less than the message carries, not more: 3 named with 5 attached deposits 3,
  // while 5 named with 3 attached is no deposit.
  return amount !== null && amount <= coins ? amount : null;
}
