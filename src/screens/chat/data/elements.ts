/*
 * Builds the typed elements of an answer from attributes that are already parsed, and chips from
 * the raw inside of their block. Values stay text or undefined, but for the date of a transaction.
 * The literal `type` that each builder sets tells the members of the union apart, and the element
 * types are derived from the builders' results.
 */
import { type Attributes, parseAttributes, selfClosingTags } from './tags';

export const createStickerElement = ({ name = '', loop, autoplay }: Attributes) =>
  ({ type: 'sticker', attributes: { name, loop, autoplay } }) as const;

export const createButtonElement = ({ url = '', title = '', icon }: Attributes) =>
  ({ type: 'button', attributes: { url, title, icon } }) as const;

export const createNavElement = ({ route = '', title = '', params, icon }: Attributes) =>
  ({ type: 'nav', attributes: { route, title, params, icon } }) as const;

/**
 * The default type counts only where the attribute is absent: an empty one stays empty.
 */
export function createTxElement(given: Attributes) {
  const { type = 'ton', hash, lt, address, id, details, title, amount, currency, category } = given;
  const { merchant, merchantLogo, merchantCountry } = given;
  const attributes = {
    ...{ type, hash, lt, address, id, details, title, amount, currency, category },
    ...{ merchant, merchantLogo, merchantCountry, merchantCategory: given.merchantCategory?.toLowerCase() },
    /** In milliseconds; not a number where the text is no date. */
    date: given.date === undefined ? undefined : Date.parse(given.date),
  };
  return { type: 'tx', attributes } as const;
}

export const createLoaderElement = () => ({ type: 'loader', attributes: {} }) as const;

/** Null for a block that holds no chip. */
export function parseChipsElement(content: string) {
  // The name ends at the first character that is no word character, so "chip-x" is also read as
  // "chip", with "-x" opening its inside. Asking for whitespace there drops it, and a bare chip
  // without attributes too.
  const children = selfClosingTags(content)
    .filter(({ name, inner }) => name === 'chip' && /^\s/.test(inner))
    .map(({ inner }) => {
      const { value = '', title = '' } = parseAttributes(inner);
      return { type: 'chip', attributes: { value, title } } as const;
    });
  // On null the caller makes no element of the block, so its source stays in the text.
  return children.length > 0 ? ({ type: 'chips', attributes: {}, children } as const) : null;
}

export type StickerElement = ReturnType<typeof createStickerElement>;
export type ButtonElement = ReturnType<typeof createButtonElement>;
export type NavElement = ReturnType<typeof createNavElement>;
export type TxElement = ReturnType<typeof createTxElement>;
export type ChipsElement = NonNullable<ReturnType<typeof parseChipsElement>>;

export type AIChatElement =
  StickerElement | ButtonElement | NavElement | TxElement | ChipsElement | ReturnType<typeof createLoaderElement>;
