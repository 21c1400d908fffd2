/*
 * Turns a currency into the face that a row shows, and faces into labels and rate lines.
 * Currencies from the exchange pass through `paidFace`, the app's own through `receivedFace`. Both
 * build on `faceOf`, so the two sides of a swap get their tag and description in the same way.
 */
import type { Currency } from '@/core/money/assets';
import { t } from '@/i18n/t';
import type { ChangellyCurrency } from '@/sync/exchange/orderRecords';
import {
  capitalised,
  chainTag,
  coinName,
  getChainNameByChain,
  getCoinInfoByCurrency,
  getKnownCurrencyFromName,
} from './vocabulary';

/** What a row shows of a currency. */
export interface CoinFace {
  name: string;
  symbol: string;
  description: string;
  tag: string;
  blockchain: string;
  currency?: Currency;
  imageUrl?: string;
}

/**
 * The name serves as the symbol too, since neither caller has a separate one to give.
 */
const faceOf = (name: string, blockchain: string, networkName: string) => ({
  name,
  symbol: name,
  blockchain,
  tag: chainTag(blockchain),
  description: t('products.nuvela.accounts.network', { networkName }),
});

/**
 * A missing chain counts as an empty text, so the tag and the chain's name are still worked out
 * from a string.
 */
export const paidFace = ({ name, image, blockchain = '' }: ChangellyCurrency): CoinFace => ({
  ...faceOf(coinName(name), blockchain, capitalised(blockchain)),
  currency: getKnownCurrencyFromName(name),
  imageUrl: image,
});

export function receivedFace(currency: Currency): CoinFace {
  const { name, blockchain } = getCoinInfoByCurrency(currency);
  return { ...faceOf(name, blockchain, getChainNameByChain(blockchain)), currency };
}

/** As in "USDT (TRC-20)". */
export const labelOf = ({ name, tag }: Pick<CoinFace, 'name' | 'tag'>): string => `${name} (${tag})`;

/** Empty without an amount. */
export const withLabel = (amount: string, coin: Pick<CoinFace, 'name' | 'tag'>): string =>
  amount && `${amount} ${labelOf(coin)}`;

/** Empty without a rate. */
export const rateLine = (rate: string, paid: Pick<CoinFace, 'name' | 'tag'>, received: typeof paid): string =>
  rate && `${withLabel('1', paid)} = ${withLabel(rate, received)}`;
