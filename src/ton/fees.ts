import { beginCell } from './cell/Builder';
import type { Cell } from './cell/Cell';
import type { StoragePrices } from './config/storagePrices';
import { loadMessageRelaxed } from './tlb/message';
import { storeStateInit } from './tlb/stateInit';

/** `lumpPrice` in nanotons; `bitPrice` and `cellPrice` in units of 2^-16 nanoton. */
export interface MessagePrices {
  lumpPrice: bigint;
  bitPrice: bigint;
  cellPrice: bigint;
}

export interface GasPrices {
  /** Gas that the flat price covers. */
  flatLimit: bigint;
  /** Nanotons. */
  flatPrice: bigint;
  /** Units of 2^-16 nanoton for each further gas unit. */
  price: bigint;
}

export interface StorageFeesRequest {
  /** Unix seconds. */
  now: number;
  /** Unix seconds. */
  lastPaid: number;
  /** In ascending order of `utime_since`. */
  storagePrices: StoragePrices[];
  storageStat: { cells: number; bits: number; publicCells?: number };
  /** Special accounts pay nothing. */
  special: boolean;
  masterchain: boolean;
}

interface CellStatistics {
  bits: bigint;
  cells: bigint;
}

/** The fee for carrying cells in a message. */
export function computeFwdFees(prices: MessagePrices, cells: bigint, bits: bigint): bigint {
  return prices.lumpPrice + shiftUp(prices.bitPrice * bits + prices.cellPrice * cells);
}

// The next two have no caller, and belong to a whole TON layer. They count equal cells more than once: `messageFees.ts` has
// what the chain charges.

/** An estimate of the import fee of a complete external message. */
export function computeExternalMessageFees(prices: MessagePrices, message: Cell): bigint {
  const { cells, bits } = countBelow(message);
  return computeFwdFees(prices, cells, bits);
}

/**
 * An estimate of the forward fee of an internal message, as a wallet writes it into its actions, in the two shares that it is
 * paid in.
 */
export function computeMessageForwardFees(
  prices: MessagePrices & { firstFrac: number },
  message: Cell,
): { fees: bigint; remaining: bigint } {
  const { init, body } = loadMessageRelaxed(message.beginParse());
  let { cells, bits } = countBelow(body);
  if (init) {
    const below = countBelow(beginCell().storeWritable(storeStateInit(init)).endCell());
    cells += below.cells;
    bits += below.bits;
  }
  const total = computeFwdFees(prices, cells, bits);
  const fees = (total * BigInt(prices.firstFrac)) >> 16n;
  return { fees, remaining: total - fees };
}

export function computeGasPrices(gas: bigint, prices: GasPrices): bigint {
  return gas <= prices.flatLimit
    ? prices.flatPrice
    : prices.flatPrice + ((prices.price * (gas - prices.flatLimit)) >> 16n);
}

export function computeStorageFees(request: StorageFeesRequest): bigint {
  const { now, lastPaid, storagePrices, special, masterchain } = request;
  const first = storagePrices[0];
  if (special || !first || now <= lastPaid || now < first.utime_since) {
    return 0n;
  }
  const cells = BigInt(request.storageStat.cells);
  const bits = BigInt(request.storageStat.bits);
  let paidUntil = Math.max(lastPaid, first.utime_since);
  let sum = 0n;
  for (const [i, period] of storagePrices.entries()) {
    const end = Math.min(storagePrices[i + 1]?.utime_since ?? now, now);
    if (end > paidUntil) {
      const perSecond = masterchain
        ? cells * period.mc_cell_price_ps + bits * period.mc_bit_price_ps
        : cells * period.cell_price_ps + bits * period.bit_price_ps;
      sum += perSecond * BigInt(end - paidUntil);
      paidUntil = end;
    }
  }
  return shiftUp(sum);
}

/** x / 65536, rounded up. */
const shiftUp = (x: bigint) => (x + 0xffffn) >> 16n;

/**
 * Counts everything below a cell, each cell once for every reference that leads to it. Totals of cells already seen
 * are reused: a small message can hold more paths than anybody could walk.
 */
function countBelow(root: Cell): CellStatistics {
  const totals = new Map<Cell, CellStatistics>();
  const open = [root];
  while (open.length > 0) {
    const cell = open.at(-1)!;
    const missing = totals.has(cell) ? [] : cell.refs.filter((ref) => !totals.has(ref));
    if (missing.length > 0) {
      open.push(...missing);
      continue;
    }
    open.pop();
    if (!totals.has(cell)) {
      const total = { bits: BigInt(cell.bitLength), cells: 1n };
      for (const ref of cell.refs) {
        total.bits += totals.get(ref)!.bits;
        total.cells += totals.get(ref)!.cells;
      }
      totals.set(cell, total);
    }
  }
  const { bits, cells } = totals.get(root)!;
  return { bits: bits - BigInt(root.bitLength), cells: cells - 1n };
}
