import type { Address } from '@/ton/address';
import { beginCell } from '@/ton/cell/Builder';
import type { Cell } from '@/ton/cell/Cell';
import { internal } from '@/ton/tlb/message';
import { addressText, keep } from '../requests';
import type { Script, Sending } from '../ton/scripted';
import { treasury } from '../ton/treasury';
import type { NetworkName, World } from '../world';
import type { Terms } from './books';

export const DEPOSIT = 0x7bcd1fef;
export const WITHDRAW = 0xda803efd;
const EXCESSES = 0xd53276db;
const BOUNCED = 0xffffffff;

const receiptCodes = { deposited: 0xc641e932, delayed: 0x74bb3427, paid: 0x23d421e1 };

export interface Arrival {
  sender: Address;
  /** Nanotons. */
  value: bigint;
  body: Cell;
  /** Unix seconds. */
  time: number;
}

/** Where a pool stands. */
export interface Place {
  world: World;
  network: NetworkName;
}

export function demand(condition: unknown, reason: string): asserts condition {
  if (!condition) throw new Error(reason);
}

export const depositPrice = ({ depositFee, receiptPrice }: Terms): bigint => depositFee + receiptPrice;

export function demandWithdrawPrice({ withdrawFee, receiptPrice }: Terms, value: bigint): void {
  demand(value === withdrawFee + receiptPrice, 'The value is not the withdraw fee and the receipt price');
}

export const codeOf = (body: Cell): number | null => (body.bitLength < 32 ? null : body.beginParse().loadUint(32));

const withCode = (to: Address, value: bigint, code: number): Sending => ({
  message: internal({ to, value, bounce: false, body: beginCell().storeUint(code, 32).endCell() }),
});

/** A pool's answer to a message that it took, with what it pays out. */
export const receipt = (terms: Terms, to: Address, kind: keyof typeof receiptCodes, paid = 0n): Sending =>
  withCode(to, terms.receiptPrice + paid, receiptCodes[kind]);

/**
 * Scripted code never fails, so a script refuses by hand: `take` throws before it has changed a book. An account with
 * code of its own can't be made to send, and bounces by itself.
 */
export const receiving =
  ({ world, network }: Place, take: (arrival: Arrival) => Sending[], { canSend = true } = {}): Script['receive'] =>
  ({ info, body }, time) => {
    if (info.type !== 'internal' || info.bounced || !info.src) return;
    if (info.src.equals(treasury) || codeOf(body) === EXCESSES) return;
    let messages: Sending[];
    try {
      messages = take({ sender: info.src, value: info.value.coins, body, time });
    } catch (error) {
      const pool = addressText({ address: info.dest, network });
      keep(world, 'poolRefusal', { pool, reason: (error as Error).message });
      messages = info.bounce ? [withCode(info.src, info.value.coins, BOUNCED)] : [];
    }
    return canSend && messages.length > 0 ? { messages } : undefined;
  };
