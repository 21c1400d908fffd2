import { z } from 'zod';
import { textOf } from '@/core/service/schemas';
import { Address } from '@/ton/address';

export const addressSchema = textOf(Address.parse);

/** Base units, in decimal digits. */
export const amountSchema = z.string().regex(/^\d{1,78}$/);

/** Anybody can mint a jetton with ten million decimals, and computing with it would freeze the app. */
export const decimalsSchema = z
  .preprocess((value) => (typeof value === 'string' ? Number.parseInt(value, 10) : value), z.int().min(0).max(255))
  .catch(0);

/** A name or symbol that a stranger chose, without what would break its line or turn its neighbours around. */
export const labelSchema = z
  .string()
  .transform((text) => text.replace(/[\n\v\f\r\u0085\u061c\u200e\u200f\u2028-\u202e\u2066-\u2069]/g, ''));
