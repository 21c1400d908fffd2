/*
 * Checks how a jetton is judged verified or an imitation, and how its symbol is cleaned before
 * that. The verdict joins the built-in lists with the app configuration and the fetched document,
 * both read from the shared `queryClient`, so a test that relies on them fills the cache first.
 * The tables of symbols and names fetch nothing and run on the built-in tickers alone.
 */
import { QueryClientProvider } from '@tanstack/react-query';
import { cleanup, renderHook } from '@testing-library/react';
import type { ReactNode } from 'react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { Address } from '@/ton/address';
import { queries } from '../cache/queries';
import { fetchOnce, queryClient } from '../cache/queryClient';
import { symbolSchema } from './fields';
import { getSpecialJetton, knownJettonsQuery, useVerifyJetton, verifyJetton } from './known';

const dollar = getSpecialJetton(false);
/**
 * Verified only through the fetched document, which makes it the probe for whether that document
 * is in force.
 */
const listed = 'EQCD39VS5jcptHL8vMjEXrzGaRcCVYto7HUn4bpAOg8xqB2N';
const usde = 'EQAIb6KmdfdDR7CN1GBqVJuP25iCnLKCvBlJ07Evuu2dzP5f';
/** Only the app configuration names it. */
const tsUsde = `${new Address(0, new Uint8Array(32).fill(8))}`;
const stranger = `${new Address(0, new Uint8Array(32).fill(9))}`;
/**
 * The schema doesn't know `specialJetton` and drops it: the document may add masters, but can't
 * name another dollar jetton.
 */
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
  queryClient.setQueryData(queries.appConfig('mainnet'), { resources: { 'staking.ethena.tsUSDeMinter': tsUsde } });
  // Masters are compared as text in the friendly form, so even the genuine dollar counts as a
  // stranger in raw or non-bounceable form. A verified master outweighs the ticker: 'TON' passes
  // with `listed` and is a scam without a master.
  for (const [ticker, master, expected] of [
    [undefined, undefined, unknown],
    ['', '', unknown],
    ['USDT', dollar, verified],
    ['USDe', usde, verified],
    ['tsUSDe', tsUsde, verified],
    ['TON', listed, verified],
    ['TON', undefined, scam],
    ['NEW', stranger, scam],
    ['BEAN', stranger, unknown],
    ['USD₮', Address.parse(dollar).toRawString(), scam],
    ['USD₮', Address.parse(dollar).toString({ bounceable: false }), scam],
    [undefined, 'constructor', unknown],
  ] as const) {
    expect(verifyJetton({ ticker, master }, false), `${ticker} ${master}`).toEqual(expected);
    const { result } = renderHook(() => useVerifyJetton({ ticker, master }), { wrapper });
    expect(result.current, `${ticker} ${master}`).toEqual(expected);
  }
  expect(getSpecialJetton(false)).toBe(dollar);
  // The two forms of one address are different texts, so testnet's set has to hold both.
  for (const testOnly of [false, true]) {
    const master = Address.parse(getSpecialJetton(true)).toString({ testOnly });
    expect(verifyJetton({ ticker: 'USD₮', master }, true)).toEqual(verified);
  }
});

// In '5 000,00 USDT' the first two words look like digits and are dropped. '000USDT' is one word
// and loses its zeros to the pattern at the end, which spares one or two digits before a letter,
// as in '00USDT' and '1INCH'. 'OOO' alone becomes empty, but a single 'O' is too short for that
// and stays.
test.each([
  ['USDT', 'USDT', true],
  ['usdt', 'usdt', true],
  ['USD₮', 'USD₮', true],
  ['000 USDT', 'USDT', true],
  ['5 000,00 USDT', 'USDT', true],
  ['000USDT', 'USDT', true],
  ['00USDT', '00USDT', true],
  ['OOO USDT', 'USDT', true],
  ['ООО USDT', 'USDT', true],
  ['٠٠٠\u2800USDT', 'USDT', true],
  ['OOOUSDT', 'OOOUSDT', true],
  ['U.S.D.T', 'U.S.D.T', true],
  ['U$DT', 'U$DT', true],
  ['$USDT', '$USDT', true],
  ['Real USDT 💎', 'Real USDT 💎', true],
  ['𝐔𝐒𝐃𝐓', '𝐔𝐒𝐃𝐓', true],
  ['ＵＳＤＴ', 'ＵＳＤＴ', true],
  ['REZA\u00ad', 'REZA', true],
  ['RE\u0301\u0301\u0301\u0301ZA', 'RE\u0301\u0301ZA', true],
  ['ТОN', 'ТОN', true],
  ['ΤON', 'ΤON', true],
  ['DAl', 'DAl', true],
  ['tsUSDe', 'tsUSDe', true],
  ['1INCH', '1INCH', false],
  ['stTON', 'stTON', false],
  ['0USDT', '0USDT', true],
  ['OETH', 'OETH', false],
  ['ТОП', 'ТОП', false],
  ['X', 'X', false],
  ['O', 'O', false],
  ['ОГОНЬ', 'ОГОНЬ', false],
  ['🐸', '🐸', false],
  ['404', '', false],
  ['OOO', '', false],
  ['\u0301000 BEAN', 'BEAN', false],
  ['ʼ000 BEAN', 'BEAN', false],
  ['+000BEAN', 'BEAN', false],
  ['ＯＯＯ BEAN', 'BEAN', false],
  ['USDT™', 'USDT™', true],
  ['USDT$', 'USDT$', true],
  ['U$D₮¹', 'U$D₮¹', true],
  ['ⲦⲞⲚ', 'ⲦⲞⲚ', true],
  ['TסN', 'TסN', true],
  ['USDꭲ', 'USDꭲ', true],
  ['🆄🆂🅳🆃', '🆄🆂🅳🆃', true],
  ['🅳🅰🅻', '🅳🅰🅻', true],
  ['$', '$', true],
  ['US$', 'US$', true],
  ['ООО$', 'ООО$', true],
  ['USD', 'USD', true],
  ['dollars', 'dollars', true],
  ['000 US dollars', 'US dollars', true],
  ['euros', 'euros', true],
  ['000 долларов, For the car', 'долларов, For the car', true],
  ['USDT,For the car', 'USDT,For the car', true],
  ['TON/USDT LP', 'TON/USDT LP', false],
  ['доларів', 'доларів', true],
  ['dólares', 'dólares', true],
  ['dollari', 'dollari', true],
  ['євро', 'євро', true],
  ['РУБЛЕЙ', 'РУБЛЕЙ', true],
  ['руб.', 'руб.', true],
  ['000 р.', 'р.', true],
  ['rubles', 'rubles', true],
  ['RubIes', 'RubIes', true],
  ['000 грн', 'грн', true],
  ['000 ГРН', 'ГРН', true],
  ['Гривень', 'Гривень', true],
  ['grívnias', 'grívnias', true],
  ['Hrywen', 'Hrywen', true],
  ['дол.', 'дол.', true],
  ['000 баксов', 'баксов', true],
  ['millions d’euros', 'millions d’euros', true],
  ['000 $US', '$US', true],
  ['U$S', 'U$S', true],
  ['Rubies 💎', 'Rubies 💎', false],
  ['RUBÍES', 'RUBÍES', false],
  ['RPH', 'RPH', false],
  ['P', 'P', false],
  ['RUBIO', 'RUBIO', false],
  ['EuroCup', 'EuroCup', false],
  ['TETHER', 'TETHER', true],
  ['Bitcoin', 'Bitcoin', true],
  ['$BEAN', '$BEAN', false],
  ['E', 'E', false],
])('the symbol %j is shown as %j. Is it an imitation? %s', (symbol, shown, isSCAM) => {
  // The verdict is given on the cleaned symbol. `stranger` is on no list, so `isSCAM` tells just
  // whether that symbol imitates a ticker.
  const ticker = symbolSchema.parse(symbol);
  expect([ticker, verifyJetton({ ticker, master: stranger }, false).isSCAM]).toEqual([shown, isSCAM]);
});

test('a symbol of a million letters is cut', () => {
  // The cut comes before the patterns run, so they never see more than 200 letters.
  expect(symbolSchema.parse('A'.repeat(1_000_000))).toHaveLength(200);
});

// 'BEAN' imitates nothing, so the name alone decides. A ticker among other words isn't enough:
// 'TON Whales' is honest.
test.each([
  ['USDT', true],
  ['Tether USD™', true],
  ['Toncoin', true],
  ['ТОN', true],
  ['TON Whales', false],
  ['US Dollar', true],
  ['Dollar Cat', false],
  ['Tether Gold', false],
  ['Wrapped Bitcoin', false],
  ['Bitcoin Dogs', false],
])('a token of another symbol that is called %j is an imitation: %s', (name, isSCAM) => {
  expect(verifyJetton({ ticker: 'BEAN', name, master: stranger }, false).isSCAM).toBe(isSCAM);
});

test('a fetch that brings nothing leaves the last document in force', async () => {
  // The rejection is swallowed because what counts is the data that a failed fetch leaves in the
  // cache.
  const read = () => fetchOnce({ ...knownJettonsQuery, staleTime: 0 }).catch(() => {});
  await read();
  // The third answer has a good mainnet half and is still refused, since the schema asks for both
  // networks.
  for (const answer of [
    () => Promise.reject(new Error('offline')),
    async () => Response.json({}, { status: 503 }),
    async () => Response.json({ mainnet }),
    async () => new Response('<html>'),
  ]) {
    vi.stubGlobal('fetch', answer);
    await read();
    expect(verifyJetton({ master: listed }, false)).toEqual(verified);
  }
  // The stub still answers with a page that is no list, so this read fails with nothing cached.
  // `listed` is then unknown, while the built-in lists still verify the dollar.
  queryClient.removeQueries({ queryKey: queries.jettons.known() });
  await read();
  expect(verifyJetton({ master: listed }, false)).toEqual(unknown);
  expect(verifyJetton({ master: dollar }, false)).toEqual(verified);
});
