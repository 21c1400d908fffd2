import { expect, test } from 'vitest';
import { SOLANA_USDC_MINT_DEVNET, SOLANA_USDC_MINT_MAINNET } from '@/sync/jettons/solanaTokens';
import { isSolanaAddress } from './address';

test.each([
  [SOLANA_USDC_MINT_MAINNET, true],
  [SOLANA_USDC_MINT_DEVNET, true],
  ['11111111111111111111111111111111', true],
  ['1111111111111111111111111111111', false],
  ['EQAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAM9c', false],
  ['', false],
])('%j is a Solana address: %s', (text, expected) => {
  expect(isSolanaAddress(text)).toBe(expected);
});
