import { z } from 'zod';
import { textOf } from '@/core/schemas';
import { Address } from '@/ton/address';

export const addressSchema = textOf(Address.parse);

/** Base units, in decimal digits. */
export const amountSchema = z.string().regex(/^\d+$/);

/** Anybody can mint a jetton with ten million decimals, and computing with it would freeze the app. */
export const decimalsSchema = z
  .preprocess((value) => (typeof value === 'string' ? Number.parseInt(value, 10) : value), z.int().min(0).max(255))
  .catch(0);

/** Null for a text that is no address. */
export const parseAddress = (text: string): Address | null => addressSchema.safeParse(text).data ?? null;
