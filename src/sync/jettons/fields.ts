import { z } from 'zod';
import { textOf } from '@/core/service/schemas';
import { Address } from '@/ton/address';

export const addressSchema = textOf(Address.parse);

/** Base units, in decimal digits. A jetton's own contract names them, so what is no amount reads as none. */
export const amountSchema = z.string().transform((text) => (/^\d{1,78}$/.test(text) ? text : '0'));

/** Anybody can mint a jetton with ten million decimals, and computing with it would freeze the app. */
export const decimalsSchema = z
  .preprocess((value) => (typeof value === 'string' ? Number.parseInt(value, 10) : value), z.int().min(0).max(255))
  .catch(0);
