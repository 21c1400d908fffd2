import { QueryClientProvider } from '@tanstack/react-query';
import { cleanup, renderHook } from '@testing-library/react';
import type { ReactNode } from 'react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { Address } from '@/ton/address';
import { queries } from '../cache/queries';
import { fetchOnce, queryClient } from '../cache/queryClient';
import { getKnownJettons, getSpecialJetton, knownJettonsQuery, useVerifyJetton, verifyJetton } from './known';

const dollar = getSpecialJetton(false);
const listed = 'EQCD39VS5jcptHL8vMjEXrzGaRcCVYto7HUn4bpAOg8xqB2N';
const usde = 'EQAIb6KmdfdDR7CN1GBqVJuP25iCnLKCvBlJ07Evuu2dzP5f';
const mainnet = { tickers: ['NEW', 'TON'], masters: { [listed]: { description: 'dropped' } }, specialJetton: listed };
const remote = { mainnet, testnet: { tickers: [], masters: {} } };

const wrapper = ({ children }: { children: ReactNode }) => (
  <QueryClientProvider client={queryClient}>{children}</QueryClientProvider>
);

beforeEach(() => {
  vi.stubGlobal('fetch', async () => Response.json(remote));
});
afterEach(() => {
  cleanup();
  queryClient.clear();
  vi.unstubAllGlobals();
});

const [unknown, verified, scam] = [
  { verified: false, isSCAM: false },
  { verified: true, isSCAM: false },
  { verified: false, isSCAM: true },
];

test('a jetton is verified by its master, and a scam by a ticker that is not its own', async () => {
  await fetchOnce(knownJettonsQuery);
  for (const [ticker, master, expected] of [
    [undefined, undefined, unknown],
    ['', '', unknown],
    ['USD₮', dollar, verified],
    ['USD₮', usde, scam],
    ['TON', undefined, scam],
    ['NEW', usde, scam],
    ['TON', listed, verified],
    ['BEAN', usde, unknown],
    ['usd₮', usde, unknown],
    ['USD₮', Address.parse(dollar).toRawString(), scam],
    ['USD₮', Address.parse(dollar).toString({ bounceable: false }), scam],
    [undefined, 'constructor', unknown],
  ] as const) {
    expect(verifyJetton({ ticker, master }, false), `${ticker} ${master}`).toEqual(expected);
    // Screens also know the jettons of USDe staking.
    const { result } = renderHook(() => useVerifyJetton({ ticker, master }), { wrapper });
    expect(result.current, `${ticker} ${master}`).toEqual(master === usde ? verified : expected);
  }
  expect(getSpecialJetton(false)).toBe(dollar);
  expect([...getKnownJettons(false).tickers].filter((ticker) => ticker === 'TON')).toHaveLength(1);
  for (const testOnly of [false, true]) {
    const master = Address.parse(getSpecialJetton(true)).toString({ testOnly });
    expect(verifyJetton({ ticker: 'USD₮', master }, true)).toEqual(verified);
  }
});

test('a fetch that brings nothing leaves the last document in force', async () => {
  const read = () => fetchOnce({ ...knownJettonsQuery, staleTime: 0 });
  await read();
  for (const answer of [
    () => Promise.reject(new Error('offline')),
    async () => Response.json(remote, { status: 203 }),
    async () => Response.json({ mainnet }),
    async () => new Response('<html>'),
  ]) {
    vi.stubGlobal('fetch', answer);
    await read();
    expect(verifyJetton({ master: listed }, false)).toEqual(verified);
  }
  queryClient.removeQueries({ queryKey: queries.jettons.known() });
  await read();
  expect(verifyJetton({ master: listed }, false)).toEqual(unknown);
  expect(verifyJetton({ master: dollar }, false)).toEqual(verified);
});
