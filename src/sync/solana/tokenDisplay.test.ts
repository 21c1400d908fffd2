import { expect, test } from 'vitest';
import { madeUpSolanaAddress } from '@/testing/madeUpHistory';
import { SOLANA_USDC_MINT_MAINNET } from '../jettons/solanaTokens';
import { isSolanaImitation, tokenDisplay } from './tokenDisplay';

test.each([
  ['USDC', SOLANA_USDC_MINT_MAINNET, false],
  ['SOL', undefined, false],
  ['SOL', 'So11111111111111111111111111111111111111112', false],
  ['USDC', madeUpSolanaAddress(9), true],
  ['real usdc', madeUpSolanaAddress(9), true],
  ['SОL', madeUpSolanaAddress(9), true],
  ['US$', madeUpSolanaAddress(9), true],
  ['BONK', madeUpSolanaAddress(9), false],
])('%s of the mint %s: is it an imitation? %s', (symbol, mint, expected) => {
  expect(isSolanaImitation(mint, symbol)).toBe(expected);
});

test("a known token's decimals are the app's own, whatever a server says", () => {
  const said = { symbol: 'USDC', decimals: 9 };
  const decimals = [SOLANA_USDC_MINT_MAINNET, madeUpSolanaAddress(9)].map(
    (mint) => tokenDisplay(mint, null, said).decimals,
  );
  expect(decimals).toEqual([6, 9]);
});
