import type { Network } from '@/core/network';

/** Mints of the Solana tokens whose price the app knows. */
export const SOLANA_USDC_MINT_MAINNET = 'EPjFWdd5AufqSSqeM2qN1xzybapC8G4wEGGkZwyTDt1v';
export const SOLANA_USDC_MINT_DEVNET = 'Gh9ZwEmdLJ8DscKNTkTqPbNwLNNBjuSzaG9Vp2KGtKJr';
export const usdyMintAddress = 'A1KLoBrKBde8Ty9qtNQUtq3C2ortoC3u7twggz7sEto6';
export const XAUT0MintAddress = 'AymATz4TCL9sWNEEV9Kvyz45CHVhDZ6kUgjTJPzLpU9P';

export const usdcMint = ({ isTestnet }: Network) => (isTestnet ? SOLANA_USDC_MINT_DEVNET : SOLANA_USDC_MINT_MAINNET);

export const isUsdcMint = (mint: string) => mint === SOLANA_USDC_MINT_MAINNET || mint === SOLANA_USDC_MINT_DEVNET;

/** SOL as a token of its own. */
export const WRAPPED_SOL = 'So11111111111111111111111111111111111111112';

interface OwnWords {
  symbol: string;
  name: string;
  decimals: number;
}

/** By mint. */
export const knownSolanaTokens: ReadonlyMap<string, OwnWords> = new Map([
  [SOLANA_USDC_MINT_MAINNET, { symbol: 'USDC', name: 'USD Coin', decimals: 6 }],
  [SOLANA_USDC_MINT_DEVNET, { symbol: 'USDC', name: 'USD Coin', decimals: 6 }],
  [usdyMintAddress, { symbol: 'USDY', name: 'US Dollar Yield', decimals: 6 }],
  [XAUT0MintAddress, { symbol: 'XAUt0', name: 'Gold', decimals: 6 }],
]);

/** By mint, those that no list can rename or rescale, and that no other token can pass for. */
export const guardedSolanaTokens: ReadonlyMap<string, OwnWords> = new Map([
  ...knownSolanaTokens,
  // Without a price, they count for no sum.
  ['Es9vMFrzaCERmJfrF4H2FYD4KCoNkY11McCe8BenwNYB', { symbol: 'USDT', name: 'Tether USD', decimals: 6 }],
  [WRAPPED_SOL, { symbol: 'wSOL', name: 'Wrapped SOL', decimals: 9 }],
]);
