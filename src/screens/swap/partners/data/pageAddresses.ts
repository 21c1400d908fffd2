/*
 * Builds the addresses of two web pages from the settings and a query, which URLSearchParams
 * encodes.
 */
import { settings } from '@/core/settings';
import type { BuyParams } from '@/navigation/params/swap';

/** The buy page for a wallet. No parameter of the route changes who gets the coins. */
export function buyPageAddress(address: string, params: Partial<BuyParams>): string {
  const fixed = { partner: 'quillon', address, fix_cur_to: 'true', fix_address: 'true' };
  const { partner, fix_cur_to, fix_address } = fixed;
  // The currencies are defaults that the loop may replace: with EUR as `cur_from`, `set`
  // overwrites USD in its place.
  const query = new URLSearchParams({ partner, address, cur_from: 'USD', cur_to: 'TON', fix_cur_to, fix_address });
  for (const [name, value] of Object.entries(params)) {
    // An undefined value would otherwise be written out as the word "undefined".
    if (value !== undefined && !Object.hasOwn(fixed, name)) query.set(name, value);
  }
  return `${settings.BUY_PAGE_URL}?${query}`;
}

export function widgetAddress(): string {
  const query = {
    amount: '11',
    fromDefault: 'ton',
    toDefault: 'usdton',
    merchant_id: settings.CHANGELLY_MERCHANT_ID,
    v: '3',
  };
  return `${settings.CHANGELLY_WIDGET_URL}?${new URLSearchParams(query)}`;
}
