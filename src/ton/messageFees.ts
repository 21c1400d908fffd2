import { toHex } from './bytes';
import { beginCell } from './cell/Builder';
import type { Cell } from './cell/Cell';
import { computeFwdFees, type MessagePrices } from './fees';
import { type Message, storeMessageRelaxed } from './tlb/message';
import { storeStateInit } from './tlb/stateInit';

/** What a sender's address takes beyond the two bits of none. */
const SOURCE_BITS = 265;
const CELL_BITS = 1023;

/** `cell` is the message where somebody else has written it, whose choice of references may cost more than ours. */
export type WrittenMessage = Message & { cell?: Cell };

/** What the chain charges for taking an external message in. */
export const importFee = (prices: MessagePrices, message: Cell): bigint => priceOf(prices, message.refs);

/**
 * The whole forward fee that the chain charges for a wallet's internal message. `coins` is what it carries in the end,
 * where the send mode decides that.
 *
 * The root cell is free. But the chain writes sender and fee into it, and where that doesn't fit, it moves the state and
 * then the body into cells of their own, which are paid for.
 */
export function forwardFee(
  prices: MessagePrices & { firstFrac: number },
  message: WrittenMessage,
  coins?: bigint,
): bigint {
  const root = message.cell ?? beginCell().storeWritable(storeMessageRelaxed(message)).endCell();
  const { info, init, body } = message;
  if (info.type !== 'internal') throw new Error('Not an internal message');

  let bits = root.bitLength + SOURCE_BITS + coinBits(coins ?? info.value.coins) - coinBits(info.value.coins);
  const below = [...root.refs];
  const state = init && beginCell().storeWritable(storeStateInit(init)).endCell();
  const isInline = (part: Cell) => !root.refs.some((ref) => ref.equals(part));
  const movable = [...(state && state.refs.length >= 2 ? [state] : []), body].filter(isInline);
  for (;;) {
    const fee = priceOf(prices, below);
    const written = fee - ((fee * BigInt(prices.firstFrac)) >> 16n);
    const moved = bits + coinBits(written) > CELL_BITS && movable.shift();
    if (!moved) return fee;
    bits -= moved.bitLength;
    below.push(moved);
  }
}

const coinBits = (coins: bigint) => (coins === 0n ? 0 : 8 * Math.ceil(coins.toString(2).length / 8));

/** Equal cells are paid for once. */
function priceOf(prices: MessagePrices, roots: readonly Cell[]): bigint {
  const seen = new Set<string>();
  const open = [...roots];
  let bits = 0;
  for (let cell = open.pop(); cell; cell = open.pop()) {
    const hash = toHex(cell.hash());
    if (seen.has(hash)) continue;
    seen.add(hash);
    bits += cell.bitLength;
    open.push(...cell.refs);
  }
  return computeFwdFees(prices, BigInt(seen.size), BigInt(bits));
}
