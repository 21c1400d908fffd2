/*
 * Turns the attributes of a transaction element in the assistant's chat into what its card shows:
 * an amount, a picture and lines of text. The three exported functions don't call one another, but
 * the amount and the picture read the same table, keyed by category. A missing or unknown
 * attribute isn't an error here: it leads to a fallback or to nothing.
 */
import { isWebUrl, parseUrl } from '@/core/links/urls';
import { en } from '@/i18n/en';
import { t } from '@/i18n/t';
import { formatCurrency } from '@/ui/format/currency';
import { formatDate } from '@/ui/format/date';
import type { IconName } from '@/ui/icons/paths';
import type { ThemeColor } from '@/ui/theme/palettes';
import type { TxElement } from './elements';

export type EventCategory =
  | 'PURCHASE'
  | 'PURCHASE_FAILED'
  | 'PURCHASE_REVERSAL'
  | 'DEPOSIT'
  | 'WITHDRAWAL'
  | 'CARD_MANAGEMENT'
  | 'ACCOUNT_MANAGEMENT'
  | 'OTHER';

interface Drawing {
  name: IconName;
  on: ThemeColor;
}

/**
 * The key type admits undefined and plain strings, so an absent or unknown category needs no check
 * and just finds nothing. A category added to the union without an entry here fails to compile.
 */
const categories = new Map<string | undefined, { isNegativeAmount?: true; hasLogo?: true; drawing?: Drawing }>(
  Object.entries({
    PURCHASE: { isNegativeAmount: true, hasLogo: true },
    PURCHASE_FAILED: { isNegativeAmount: true, hasLogo: true },
    PURCHASE_REVERSAL: { hasLogo: true, drawing: { name: 'refund', on: 'divider' } },
    DEPOSIT: { drawing: { name: 'arrowDown', on: 'accentGreen' } },
    WITHDRAWAL: { isNegativeAmount: true, drawing: { name: 'arrowUp', on: 'accentRed' } },
    CARD_MANAGEMENT: {},
    ACCOUNT_MANAGEMENT: {},
    OTHER: { drawing: { name: 'settings', on: 'divider' } },
  } as const satisfies Record<EventCategory, object>),
);

const kindLabels = new Map([
  ['ton', 'TON'],
  ['solana', 'Solana'],
  ['nuvela', 'Nuvela'],
]);

/** An empty text without a currency, and for an amount that is no decimal number. */
export function formatTxAmount({ attributes: { amount = '', currency, category } }: TxElement) {
  // "-12.50" gives the sign "-" and the digits "12.50". "1,000", ".5" and "1e3" don't match and
  // leave both undefined.
  const [, sign, digits] = /^([+-]?)(\d+(?:\.\d+)?)$/.exec(amount.trim()) ?? [];
  if (!digits || !currency) return { isNeg: false, text: '' };
  // Either is enough: a PURCHASE of "5", or even of "+5", is negative.
  const isNeg = sign === '-' || !!categories.get(category)?.isNegativeAmount;
  return { isNeg, text: formatCurrency(digits, currency, isNeg) };
}

export function txIcon({ attributes: { merchantLogo, category } }: TxElement): { logo: string } | Drawing | undefined {
  const { hasLogo, drawing } = categories.get(category) ?? {};
  const url = hasLogo && merchantLogo && parseUrl(merchantLogo);
  // Without a usable logo the drawing is left, and a PURCHASE has none, so its result is
  // undefined.
  return url && isWebUrl(url) ? { logo: url.href } : drawing;
}

/**
 * `hasOwn` keeps out names that objects inherit, such as "toString".
 */
const isMerchantCategory = (name: string): name is keyof typeof en.aiChat.tx.categories =>
  Object.hasOwn(en.aiChat.tx.categories, name);

/** The texts of a transaction's card, but for its amount. `date` and `hash` may be empty. */
export function txLines({ attributes: { type, title, merchant, merchantCategory = '', date, hash } }: TxElement) {
  const fallback = `${kindLabels.get(type) ?? ''} Transaction`;
  const isOfCard = type === 'nuvela';
  const hasCategory = isOfCard && isMerchantCategory(merchantCategory);
  return {
    title: (isOfCard && merchant) || title || fallback,
    subtitle: hasCategory ? t(`aiChat.tx.categories.${merchantCategory}`) : fallback,
    date: date === undefined ? '' : formatDate(date / 1000),
    hash: hash ? `${hash.slice(0, 8)}...${hash.slice(-6)}` : '',
  };
}
