import type { Network } from '@/core/network';

/** Mints of the Solana tokens whose price the app knows. */
export const SOLANA_USDC_MINT_MAINNET = 'EPjFWdd5AufqSSqeM2qN1xzybapC8G4wEGGkZwyTDt1v';
export const SOLANA_USDC_MINT_DEVNET = 'Gh9ZwEmdLJ8DscKNTkTqPbNwLNNBjuSzaG9Vp2KGtKJr';
export const usdyMintAddress = 'A1KLoBrKBde8Ty9qtNQUtq3C2ortoC3u7twggz7sEto6';
export const XAUT0MintAddress = 'AymATz4TCL9sWNEEV9Kvyz45CHVhDZ6kUgjTJPzLpU9P';

export const usdcMint = ({ isTestnet }: Network) => (isTestnet ? SOLANA_USDC_MINT_DEVNET : SOLANA_USDC_MINT_MAINNET);

export const isUsdcMint = (mint: string) => mint === SOLANA_USDC_MINT_MAINNET || mint === SOLANA_USDC_MINT_DEVNET;

/** By mint. */
export const knownSolanaTokens: ReadonlyMap<string, { symbol: string; decimals: number }> = new Map([
  [SOLANA_USDC_MINT_MAINNET, { symbol: 'USDC', decimals: 6 }],
  [SOLANA_USDC_MINT_DEVNET, { symbol: 'USDC', decimals: 6 }],
  [usdyMintAddress, { symbol: 'USDY', decimals: 6 }],
  [XAUT0MintAddress, { symbol: 'XAUt0', decimals: 6 }],
]);
