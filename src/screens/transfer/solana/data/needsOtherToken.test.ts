/*
 * Checks when a recipient needs another token than the one sent: a given `tokenContract` is
 * compared with the mint, so a look-alike called USDC doesn't pass, while a lone `ticker` is
 * compared with the symbol.
 */
import { expect, test } from 'vitest';
import { needsOtherToken } from './needsOtherToken';

const named = { ticker: 'USDC', tokenContract: 'real' };

test.each([
  [named, 'real', 'USDC', false],
  [named, 'look-alike', 'USDC', true],
  [named, null, 'SOL', true],
  [{ ticker: 'USDC' }, 'real', 'USDC', false],
  [{ ticker: 'USDC' }, 'gold', 'XAUt0', true],
  [undefined, null, 'SOL', false],
])('a recipient that takes %j, sent the mint %s called %s, needs another token: %s', (taken, mint, symbol, needs) => {
  expect(needsOtherToken(taken, mint, symbol)).toBe(needs);
});
