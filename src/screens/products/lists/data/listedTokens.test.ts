/*
 * Runs listedTokens over one fixed set of holdings; each case pairs the kinds left out with the
 * names that must remain, in order.
 */
import { expect, test } from 'vitest';
import type { HintFilter } from '@/sync/jettons/hintFilter';
import type { ExtraCurrencyHints, JettonFull } from '@/sync/jettons/hintsFull';
import { listedTokens } from './listedTokens';

/**
 * The first argument is both master address and name, so one word serves the lookups and the
 * expected string.
 */
const hint = (name: string, symbol: string, balance: string | null) =>
  ({ balance, walletAddress: { address: '' }, jetton: { address: name, name, symbol, decimals: 6 } }) as JettonFull;

/**
 * 'imitation' bears a known ticker under another master, which makes it the one that 'scam' drops.
 * A null balance isn't an empty one: 'unread' passes the 'balance' filter, 'empty' doesn't.
 */
const holdings = {
  currencies: [{ amount: '0' }] as ExtraCurrencyHints,
  hints: [
    hint('dollar', 'USDT', '1'),
    hint('imitation', 'USDT', '1'),
    hint('empty', 'A', '0'),
    hint('unread', 'B', null),
    hint('hidden', 'C', '1'),
  ],
  isHidden: (master: string) => master === 'hidden',
  known: { masters: new Set(['dollar']), tickers: new Set(['usdt']), specialJetton: 'dollar' },
  isTestnet: false,
};

test.each<[HintFilter[], string]>([
  [[], 'extra dollar imitation empty unread hidden'],
  [['verified'], 'extra dollar'],
  [['scam'], 'extra dollar empty unread hidden'],
  [['balance', 'hidden'], 'extra dollar imitation unread'],
])('without %j: %s', (filter, names) => {
  const listed = listedTokens(holdings, filter);
  expect(listed.map((token) => (token.type === 'extra' ? 'extra' : token.hint.jetton.name)).join(' ')).toBe(names);
});
