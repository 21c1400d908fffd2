import { z } from 'zod';
import { type Address, parseAddress } from '@/ton/address';
import { amountSchema } from '../jettons/fields';

/** Whose stake is read. A hardware wallet's screen may be without an account. */
export type Member = Address | null | undefined;

export const bigAmount = amountSchema.transform(BigInt);

/** Stays a text, since the cache is saved as JSON. */
export const addressText = z.string().refine((text) => parseAddress(text) !== null);

/** Passes a member's position on. Raises for somebody else's, such as a cache between service and phone may have mixed up. */
export function ofMember<Position extends { owner: string } | null>(position: Position, member: string): Position {
  const owner = parseAddress(position?.owner ?? '');
  if (owner && !parseAddress(member)?.equals(owner)) throw new Error("The position is somebody else's");
  return position;
}

export const HALF_A_MINUTE = 30_000;
export const FIVE_MINUTES = 300_000;
const HALF_AN_HOUR = 1_800_000;

/** For yields. The interval alone would keep a saved one for good: few visits last that long. */
export const halfHourly = { staleTime: HALF_AN_HOUR, refetchInterval: HALF_AN_HOUR, refetchOnMount: true };
