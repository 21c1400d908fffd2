import { Currency } from '@/core/money/assets';

type OrderGroup = 'initial' | 'pending' | 'success' | 'failure';

const groups = new Map<string, OrderGroup>([
  ['new', 'initial'],
  ['waiting', 'initial'],
  ['confirming', 'pending'],
  ['exchanging', 'pending'],
  ['sending', 'pending'],
  ['finished', 'success'],
  ['refunded', 'failure'],
  ['hold', 'failure'],
  ['expired', 'failure'],
  ['overdue', 'failure'],
  ['resolved', 'failure'],
  ['failed', 'failure'],
]);

/** How a status reads to the user, who knows of their deposit before the exchange does. Undefined for one that is unknown. */
export function groupOf(status: string, isPaid = false): OrderGroup | undefined {
  const group = groups.get(status);
  return group === 'initial' && isPaid ? 'pending' : group;
}

export type OrderState = Record<'isInitial' | 'isPending' | 'isSuccess' | 'isFailure', boolean>;

export function getOrderState(status: string, isPaid = false): OrderState {
  const group = groupOf(status, isPaid);
  return {
    isInitial: group === 'initial',
    isPending: group === 'pending',
    isSuccess: group === 'success',
    isFailure: group === 'failure',
  };
}

/** The chain of each ticker. */
export const KNOWN_TICKERS: ReadonlyMap<string, string> = new Map([
  ['usdton', 'ton'],
  ['usdt20', 'ethereum'],
  ['usdc', 'ethereum'],
  ['usdtrx', 'tron'],
  ['usdcmatic', 'polygon'],
  ['usdtpolygon', 'polygon'],
  ['usdtsol', 'solana'],
  ['usdcsol', 'solana'],
  ['sol', 'solana'],
  ['ton', 'ton'],
]);

const chains = new Map([
  ['ethereum', { name: 'Ethereum', tag: 'ERC-20' }],
  ['tron', { name: 'TRON', tag: 'TRC-20' }],
  ['polygon', { name: 'Polygon', tag: 'POLYGON' }],
  ['solana', { name: 'Solana', tag: 'SOL' }],
  ['ton', { name: 'TON', tag: 'TON' }],
  ['near', { name: 'NEAR', tag: 'NEAR' }],
  ['avax', { name: 'Avalanche', tag: 'AVAX' }],
  ['arbitrum', { name: 'Arbitrum', tag: 'ARB' }],
  ['optimism', { name: 'Optimism', tag: 'OP' }],
  ['stellar', { name: 'Stellar', tag: 'XLM' }],
  ['bitcoin', { name: '', tag: 'BTC' }],
]);

export const getChainNameByChain = (chain: string): string => chains.get(chain)?.name ?? '';

export const getChainShortNameByChain = (chain: string): string => chains.get(chain)?.tag ?? '';

export interface CoinInfo {
  blockchain: string;
  name: string;
}

const coins = new Map<string, CoinInfo>([
  [Currency.Ton, { blockchain: 'ton', name: 'TON' }],
  [Currency.UsdTon, { blockchain: 'ton', name: 'USDT' }],
  [Currency.UsdcSol, { blockchain: 'solana', name: 'USDC' }],
  [Currency.Sol, { blockchain: 'solana', name: 'SOL' }],
  [Currency.Btc, { blockchain: 'bitcoin', name: 'BTC' }],
]);

export const getCoinInfoByCurrency = (currency: string): CoinInfo =>
  coins.get(currency) ?? { blockchain: '', name: '' };

/** For a name and a picture alone: every USDT and USDC has the same, on whatever chain. */
export function getKnownCurrencyFromName(name: string): Currency | undefined {
  const text = name.toLowerCase();
  if (text.includes('usdc')) return Currency.UsdcSol;
  if (text.includes('usdt')) return Currency.UsdTon;
  return [Currency.Sol, Currency.Ton, Currency.Btc].find((currency) => currency === text);
}

/** The app's name of a currency where it has one, else the exchange's. */
export const coinName = (name: string): string =>
  getCoinInfoByCurrency(getKnownCurrencyFromName(name) ?? '').name || name;

/** The same for a ticker of an order. */
export const tickerName = (ticker: string): string => coinName(ticker).toUpperCase();

/** Also for a chain that the app doesn't know. */
export const chainTag = (chain: string): string => getChainShortNameByChain(chain) || chain.toUpperCase();

export const capitalised = (chain: string): string => chain.charAt(0).toUpperCase() + chain.slice(1);
