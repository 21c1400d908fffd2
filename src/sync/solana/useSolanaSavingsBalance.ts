import { isPrice, scalePrice, sumOf } from '@/core/money/amounts';
import { useNetwork } from '@/core/network';
import { usdcMint } from '../jettons/solanaTokens';
import { dollarsToTon } from '../jettons/specialJetton';
import { type PriceTuple, usePrice } from '../prices/prices';
import { withNineDecimals } from './dollarsFor';
import { useSolanaAccount } from './useSolanaAccount';
import { type SolanaTokenBalance, useSolanaTokens } from './useSolanaTokens';

/** What a Solana address holds in SOL and USDC. */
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
  const mint = usdcMint(useNetwork());
  const prices = usePrice();
  if (skip) return nothing;
  if (lamports === undefined || !tokens) return undefined;
  const usdc = tokens.find((token) => token.address === mint);
  return solanaSavings(lamports, usdc, prices);
}

function solanaSavings(lamports: bigint, usdc: SolanaTokenBalance | undefined, [ton, , sol]: PriceTuple) {
  const { usd } = sol.price;
  const ofSol = lamports && (isPrice(usd) ? (lamports * scalePrice(usd, 9) + 10n ** 9n / 2n) / 10n ** 9n : undefined);
  const solAssets = sumOf([ofSol, usdc ? withNineDecimals(usdc.amount, usdc.decimals) : 0n]);
  if (solAssets === undefined) return undefined;
  return { solAssets, solAssetsToTon: dollarsToTon(solAssets, 9, ton.price.usd) };
}
