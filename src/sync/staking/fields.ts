import { z } from 'zod';
import { type Address, parseAddress } from '@/ton/address';
import { amountSchema } from '../jettons/fields';

/** Whose stake is read. A hardware wallet's screen may be without an account. */
export type Member = Address | null | undefined;

export const bigAmount = amountSchema.transform(BigInt);

/** Stays a text, since the cache is saved as JSON. */
export const addressText = z.string().refine((text) => parseAddress(text) !== null);

export const HALF_A_MINUTE = 30_000;
export const FIVE_MINUTES = 300_000;
const HALF_AN_HOUR = 1_800_000;

/** For yields. The interval alone would keep a saved one for good: few visits last that long. */
export const halfHourly = { staleTime: HALF_AN_HOUR, refetchInterval: HALF_AN_HOUR, refetchOnMount: true };
