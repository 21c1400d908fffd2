import { useQuery } from '@tanstack/react-query';
import { isPrice, scalePrice, sumOf } from '@/core/money/amounts';
import { type Network, useNetwork } from '@/core/network';
import { type Address, parseAddress } from '@/ton/address';
import { toNano } from '@/ton/coins';
import type { GeneralNuvelaAccount } from '../card/cardRecords';
import { standsHere } from '../card/directDeposit';
import { hintsFullQuery } from '../jettons/hints';
import type { HintsFull } from '../jettons/hintsFull';
import { usePrice } from '../prices/prices';

/** Dollars for one whole unit; 0 until it has been read. */
export interface NuvelaPrices extends Network {
  ton: number;
  usdy: number;
  xaut0: number;
  /** Of the owner's jettons that have one, by `masterKey`. Undefined until they have been read. */
  jettons: Readonly<Record<string, number>> | undefined;
}

type Holding = Pick<GeneralNuvelaAccount, 'balance' | 'cryptoCurrency' | 'network'>;

const PLACES = 18;
/** Accounts are counted in whole thousandths of a REZA. */
const THOUSANDTH = 1_000_000n;

const masterKey = (master = '') => parseAddress(master)?.toString();

export const jettonPricesOf = ({ hints }: HintsFull): Record<string, number> =>
  Object.fromEntries(
    hints.flatMap(({ jetton, price }) => {
      const [key, usd = 0] = [masterKey(jetton.address), price?.prices?.USD];
      return key && isPrice(usd) ? [[key, usd]] : [];
    }),
  );

export function useNuvelaPrices(owner: Address): NuvelaPrices {
  const [ton, , , usdy, xaut0] = usePrice();
  const { isTestnet } = useNetwork();
  const { data: jettons } = useQuery({ ...hintsFullQuery(owner, { isTestnet }), select: jettonPricesOf });
  return { isTestnet, ton: ton.price.usd, usdy: usdy.price.usd, xaut0: xaut0.price.usd, jettons };
}

/** 0 until it has been read, and null for a token that has none. */
function unitPrice(ticker: string, tokenContract: string | undefined, { usdy, xaut0, jettons }: NuvelaPrices) {
  if (ticker === 'USDT' || ticker === 'USDC') return 1;
  if (ticker === 'USDY') return usdy;
  if (ticker === 'XAUT0') return xaut0;
  const key = masterKey(tokenContract);
  if (!key) return null;
  return jettons ? (jettons[key] ?? null) : 0;
}

/**
 * What an account holds, in nanotons. Undefined while that isn't known. Null for a currency without a price, and on the
 * other TON network: test coins are no money.
 */
export function nuvelaWorth(account: Holding, prices: NuvelaPrices): bigint | null | undefined {
  const { balance, cryptoCurrency } = account;
  if (!cryptoCurrency || !standsHere(account, prices)) return null;
  const { ticker, decimals, tokenContract } = cryptoCurrency;
  const ton = scalePrice(prices.ton, PLACES);
  if (ton === 0n) return undefined;
  try {
    if (ticker === 'TON') return BigInt(balance);
    const usd = unitPrice(ticker, tokenContract, prices);
    if (usd === null) return null;
    if (BigInt(balance) === 0n) return 0n;
    if (usd === 0) return undefined;
    return ((BigInt(balance) * scalePrice(usd, PLACES) * 1000n) / (10n ** BigInt(decimals) * ton)) * THOUSANDTH;
  } catch {
    return undefined;
  }
}

/** What accounts of the card service hold, in nanotons, without those that have no price. Undefined until it is known. */
export function reduceNuvelaBalances(accounts: readonly Holding[], prices: NuvelaPrices): bigint | undefined {
  if (!isPrice(prices.ton)) return undefined;
  return sumOf(accounts.map((account) => nuvelaWorth(account, prices)).filter((worth) => worth !== null));
}

/** A prepaid card's balance in billionths of its currency. Null if it is no number. */
export function prepaidBalance(fiatBalance: string): bigint | null {
  const cut = /^(-?\d+(?:\.\d{1,9})?)\d*$/.exec(fiatBalance)?.[1];
  return cut === undefined ? null : toNano(cut);
}

/**
 * What prepaid cards hold, in billionths of a dollar, without those whose balance or currency can't be read. `rates` say
 * what a dollar buys; without any the sum isn't known.
 */
export function reducePrepaidBalances(
  cards: readonly { fiatBalance: string; fiatCurrency: string }[],
  rates: Readonly<Record<string, number>>,
): bigint | undefined {
  if (Object.keys(rates).length === 0) return undefined;
  return cards.reduce((sum, { fiatBalance, fiatCurrency }) => {
    const balance = prepaidBalance(fiatBalance);
    const rate = Object.hasOwn(rates, fiatCurrency) ? scalePrice(rates[fiatCurrency]!, PLACES) : 0n;
    return balance === null || rate === 0n ? sum : sum + (balance * 10n ** BigInt(PLACES)) / rate;
  }, 0n);
}
