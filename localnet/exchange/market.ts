/*
 * Lists the coins of the exchange and computes what it offers for an amount. A ticker becomes a
 * coin through `coinToPay` or `coinToReceive`, and two such coins go into `quote`, which compares
 * them as objects. Amounts and prices are bigints with 18 decimals inside, and are cut to fewer
 * decimals only when they become text.
 */
import { formatUnits, parseUnits } from '@/ton/coins';
import { Refusal, stateOf } from '../service';
import { prices, SOLANA_USD } from '../services/prices';
import type { World } from '../world';

export interface Coin {
  ticker: string;
  name: string;
  fullName: string;
  blockchain: string;
  decimals: number;
  /** Absent for REZA, which has the world's price. */
  usd?: number;
  /**
   * Written only for a coin that is listed but can't be traded; its absence means enabled.
   */
  enabled?: false;
}

export const coins: readonly Coin[] = [
  { ticker: 'ton', name: 'TON', fullName: 'Toncoin', blockchain: 'ton', decimals: 9 },
  { ticker: 'usdton', name: 'USDT', fullName: 'Tether on TON', blockchain: 'ton', decimals: 6, usd: 1 },
  { ticker: 'sol', name: 'SOL', fullName: 'Solana', blockchain: 'solana', decimals: 9, usd: SOLANA_USD },
  { ticker: 'usdcsol', name: 'USDC', fullName: 'USD Coin on Solana', blockchain: 'solana', decimals: 6, usd: 1 },
  { ticker: 'btc', name: 'BTC', fullName: 'Bitcoin', blockchain: 'bitcoin', decimals: 8, usd: 62_000 },
  { ticker: 'eth', name: 'ETH', fullName: 'Ethereum', blockchain: 'ethereum', decimals: 18, usd: 3100 },
  { ticker: 'usdtrx', name: 'USDT', fullName: 'Tether on TRON', blockchain: 'tron', decimals: 6, usd: 1 },
  { ticker: 'bnbbsc', name: 'BNB', fullName: 'BNB', blockchain: 'bsc', decimals: 18, usd: 620 },
  { ticker: 'xlm', name: 'XLM', fullName: 'Stellar', blockchain: 'stellar', decimals: 7, usd: 0.1, enabled: false },
];

export const hasChainHere = ({ blockchain }: Coin): boolean => blockchain === 'ton' || blockchain === 'solana';

export function coinToPay(ticker: string): Coin {
  const coin = coins.find((one) => one.ticker === ticker && one.enabled !== false);
  if (!coin) throw new Refusal(400, `"${ticker}" is not traded`);
  return coin;
}

export function coinToReceive(ticker: string): Coin {
  const coin = coinToPay(ticker);
  if (!hasChainHere(coin)) throw new Refusal(400, `"${ticker}" is not paid out`);
  return coin;
}

/** Everything is computed with this many decimals. */
const SCALE = 18;
const ONE = 10n ** BigInt(SCALE);
const dollars = (text: string) => parseUnits(text, SCALE);
const [LEAST, MOST, NETWORK_FEE] = [dollars('31'), dollars('100000'), dollars('0.1')];

/**
 * `toFixed` avoids the exponent that a small number has in its plain text, such as 1e-7. A price
 * that rounds to zero at nine decimals is refused here, because `quote` divides by it.
 */
function priceOf(world: World, coin: Coin): bigint {
  const price = dollars((coin.usd ?? stateOf(world, prices).usd).toFixed(9));
  if (price === 0n) throw new Refusal(503, `"${coin.ticker}" has no price`);
  return price;
}

/** What the exchange offers for an amount, in decimal texts. */
export function quote(world: World, from: Coin, to: Coin, amountFrom: string) {
  if (from === to) throw new Refusal(400, 'The two currencies are the same');
  if ((amountFrom.split('.')[1]?.length ?? 0) > from.decimals) throw new Refusal(400, 'The amount is too fine');
  const [fromPrice, toPrice] = [priceOf(world, from), priceOf(world, to)];
  // The division drops the digits that don't fit, so a text is never more than the exact value.
  const text = (value: bigint, decimals: number) => formatUnits(value / 10n ** BigInt(SCALE - decimals), decimals);
  const inTo = (worth: bigint) => text((worth * ONE) / toPrice, to.decimals);
  // At 62000 dollars for a BTC, the lower bound of 31 dollars is 31 / 62000 = 0.0005 BTC.
  const bound = (worth: bigint) => ({ from: text((worth * ONE) / fromPrice, 6), to: inTo(worth) });

  const amount = parseUnits(amountFrom, SCALE);
  const worth = (amount * fromPrice) / ONE;
  const limits = { min: bound(LEAST), max: bound(MOST) };
  // Compared with the limits as they are shown, after the cut to six decimals, so an amount equal
  // to a shown limit is accepted.
  const [isBelow, isAbove] = [amount < parseUnits(limits.min.from, SCALE), amount > parseUnits(limits.max.from, SCALE)];
  // For 1 ETH at 3100 dollars paid out in USDC at 1 dollar, the fee is 31 and `amountTo` is 3069.
  // The network fee of 0.1 is only reported here; the payout subtracts it later.
  return {
    amountFrom,
    amountTo: inTo(worth - worth / 100n),
    fee: inTo(worth / 100n),
    networkFee: inTo(NETWORK_FEE),
    receivedPerPaid: text((fromPrice * ONE) / toPrice, 12),
    paidPerReceived: text((toPrice * ONE) / fromPrice, 12),
    limits,
    beyond: isBelow ? ('min' as const) : isAbove ? ('max' as const) : null,
  };
}
export type Quote = ReturnType<typeof quote>;
