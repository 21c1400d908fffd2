import { isPrice, scalePrice, sumOf } from '@/core/money/amounts';
import { knownSolanaTokens } from '../jettons/solanaTokens';
import { dollarsToTon } from '../jettons/specialJetton';
import { type PriceTuple, usePrice } from '../prices/prices';
import { dollarsFor } from './dollarsFor';
import { useSolanaAccount } from './useSolanaAccount';
import { type SolanaTokenBalance, useSolanaTokens } from './useSolanaTokens';

/** What a Solana address holds in SOL and in tokens whose price the app knows. */
export interface SolanaSavingsBalance {
  /** In billionths of a US dollar. */
  solAssets: bigint;
  /** The same in nanotons; undefined without a price of TON. */
  solAssetsToTon: bigint | undefined;
}

const nothing: SolanaSavingsBalance = { solAssets: 0n, solAssetsToTon: 0n };

/** Undefined until all of it is known. With `skip`, which hardware wallets set, nothing is asked and it is 0. */
export function useSolanaSavingsBalance(address: string, skip?: boolean): SolanaSavingsBalance | undefined {
  const lamports = useSolanaAccount(skip ? '' : address)?.balance;
  const tokens = useSolanaTokens(address, skip);
  const prices = usePrice();
  if (skip) return nothing;
  if (lamports === undefined || !tokens) return undefined;
  return solanaSavings(lamports, tokens, prices);
}

function solanaSavings(
  lamports: bigint,
  tokens: readonly Pick<SolanaTokenBalance, 'address' | 'amount'>[],
  prices: PriceTuple,
): SolanaSavingsBalance | undefined {
  const [ton, , sol] = prices;
  // Where the others have their price, one without is like any token without.
  const isWithout = (mint: string) => isPrice(ton.price.usd) && !isPrice(dollarsFor(mint, prices));
  const solAssets = sumOf([
    worthOf(lamports, 9, sol.price.usd),
    ...tokens.flatMap(({ address, amount }) => {
      const known = knownSolanaTokens.get(address);
      return known && !isWithout(address) ? worthOf(BigInt(amount), known.decimals, dollarsFor(address, prices)) : [];
    }),
  ]);
  return solAssets === undefined ? undefined : { solAssets, solAssetsToTon: dollarsToTon(solAssets, 9, ton.price.usd) };
}

/** In billionths of a dollar. Undefined without a price, unless there is nothing. */
function worthOf(amount: bigint, decimals: number, usd: number): bigint | undefined {
  if (amount === 0n) return amount;
  const unit = 10n ** BigInt(decimals);
  return isPrice(usd) ? (amount * scalePrice(usd, 9) + unit / 2n) / unit : undefined;
}
