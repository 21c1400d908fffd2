import { expect, test } from 'vitest';
import { madeUpSolanaAddress } from '@/testing/madeUpHistory';
import { SOLANA_USDC_MINT_MAINNET } from '../jettons/solanaTokens';
import { isSolanaImitation } from './tokenDisplay';

const stranger = madeUpSolanaAddress(9);

test.each<[symbol: string, mint: string | undefined, isImitation: boolean, name?: string]>([
  ['USDC', SOLANA_USDC_MINT_MAINNET, false, 'USD Coin'],
  ['USDT', 'Es9vMFrzaCERmJfrF4H2FYD4KCoNkY11McCe8BenwNYB', false, 'USDT'],
  ['SOL', undefined, false],
  ['SOL', 'So11111111111111111111111111111111111111112', false],
  ['USDC', stranger, true],
  ['USDT', stranger, true],
  ['real usdc', stranger, true],
  ['SОL', stranger, true],
  ['US$', stranger, true],
  ['GIFT', stranger, true, 'USDC'],
  ['GIFT', stranger, true, 'USD Coin'],
  ['GIFT', stranger, true, 'Tether USD'],
  ['GIFT', stranger, true, 'US Dollars'],
  ['GIFT', stranger, true, 'Tether'],
  ['TETHER', stranger, true],
  ['XAUt0', stranger, true],
  ['BONK', stranger, false, 'The dog of SOL'],
  ['GLD', stranger, false, 'Gold'],
  ['Bitcoin', stranger, false],
])('%s of the mint %s: is it an imitation? %s', (symbol, mint, expected, name) => {
  expect(isSolanaImitation(mint, symbol, name)).toBe(expected);
});
