import { z } from 'zod';
import { textOf } from '@/core/service/schemas';
import { Address } from '@/ton/address';
import { looksLikeDigits } from './lookAlikes';

export const addressSchema = textOf(Address.parse);

/** Base units, in decimal digits. */
export const amountSchema = z.string().regex(/^\d{1,78}$/);

/** Anybody can mint a jetton with ten million decimals, and computing with it would freeze the app. */
export const decimalsSchema = z
  .preprocess((value) => (typeof value === 'string' ? Number.parseInt(value, 10) : value), z.int().min(0).max(255))
  .catch(0);

const MOST_LETTERS = 200;

/** A text that a stranger chose, without what can't be seen, breaks its line or turns its neighbours around. */
export const labelSchema = z.string().transform((text) =>
  text
    // No screen shows more, and comparing a million letters would freeze the app.
    .slice(0, MOST_LETTERS)
    .replace(/[\n\v\f\r\u0085\u2028\u2029]|\p{Default_Ignorable_Code_Point}/gu, '')
    // A pile of marks covers the lines above.
    .replace(/(\p{M}{2})\p{M}+/gu, '$1'),
);

/** The link to a token's picture, or empty. Its maker may have written the picture into it, and a large one fills the device. */
export const pictureSchema = z.string().transform((link) => (link.length > 4000 ? '' : link));

/** A token's symbol. It follows amounts, and must not lengthen them: 5 of "000 BEAN" are no five thousand. */
export const symbolSchema = labelSchema.transform((text) => {
  // Two signs that look like a blank, and are none.
  const words = text
    .replace(/[\u2800\u{1d159}]/gu, ' ')
    .trim()
    .split(/\s+/);
  while (looksLikeDigits(words[0] ?? '') && (words.length > 1 || /^\p{L}{3,}$/u.test(words[0]!))) words.shift();
  // "1INCH" stays. A lone mark would stand on the blank, and so does what looks like one.
  return words.join(' ').replace(/^(?!\p{N}{1,2}\p{L})(?:[\p{M}\p{Sk}\p{Sm}\p{Lm}'’·٬٫]*[\p{N}.,])+|^\p{M}+/u, '');
});
