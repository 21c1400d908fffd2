/*
 * Checks the total worth of a wallet, in nanotons, by writing the answers straight into the query
 * cache and drawing the hook once. Each case starts from a wallet whose parts are all read and
 * empty, then fills or leaves out one part. So a wrong total points to that part, and a missing
 * one shows whether the total waits for it.
 */
import { QueryClientProvider, type QueryKey } from '@tanstack/react-query';
import { cleanup, renderHook } from '@testing-library/react';
import type { ReactNode } from 'react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { solanaAddressFromPublicKey } from '@/core/appState/solanaAddress';
import { Address } from '@/ton/address';
import { toNano } from '@/ton/coins';
import { queries } from '../cache/queries';
import { queryClient } from '../cache/queryClient';
import { SOLANA_USDC_MINT_MAINNET, usdyMintAddress, XAUT0MintAddress } from '../jettons/solanaTokens';
import { type AssetPrice, PriceContext, type PriceTuple } from '../prices/prices';
import { ethenaConfig } from '../prices/usde';
import { liquidPoolKey } from '../staking/liquidPool';
import { memberQueries } from '../staking/nominatorPool';
import { useWalletBalance } from './useWalletBalance';

const address = new Address(0, new Uint8Array(32).fill(1));
const pubKey = new Uint8Array(32).fill(2);
const mainnet = { isTestnet: false };
const me = `${address}`;
const { tsMinter } = ethenaConfig(false);
const solana = queries.solanaAccount(solanaAddressFromPublicKey(pubKey), 'mainnet');
const stakes = memberQueries(address, mainnet).map(({ queryKey }) => queryKey);
const coins = queries.account(me).lite;
const jettons = queries.hintsFull(me);
const liquid = queries.stakingLiquidMember(liquidPoolKey(mainnet), me);
const usde = queries.stakingLiquidUsdeMember(`${tsMinter}`, me);

const holding = (nanotons: string) => ({ account: { balance: { coins: `${toNano(nanotons)}` } }, block: 1 });
const position = { balance: 0n, pendingDeposit: 0n, pendingWithdraw: 0n, withdraw: 0n };
const shares = (pendingWithdrawals: Record<string, string>) => ({ balance: 0n, pendingWithdrawals });
/**
 * 55 $ with 6 decimals, which are 27.5 TON at 2 $.
 */
const unstaked = { balance: 0n, owner: me, minter: `${tsMinter}`, timeLocked: { balance: 55_000_000n, limit: 9n } };
const token = (mint: string, amount: string) => ({ address: mint, amount, decimals: 6 });
/**
 * 10 tokens at 1.1 $ are 11 $, or 5.5 TON. `addressesIndex` gives the place of a jetton in
 * `hints`.
 */
const tsUsde = {
  hints: [
    {
      balance: '10000000',
      price: { prices: { USD: 1.1 } },
      walletAddress: { address: me },
      jetton: { address: `${tsMinter}`, decimals: 6 },
    },
  ],
  addressesIndex: { [`${tsMinter}`]: 0 },
};

/**
 * Null and empty lists are answers here: they say that nothing is held, unlike a key without data.
 * The order counts, because the unread cases take the first seven entries: six kinds of holding
 * and the first of the stakes.
 */
const nothing: [QueryKey, unknown][] = [
  [coins, holding('0')],
  [jettons, { hints: [], addressesIndex: {} }],
  [liquid, null],
  [usde, null],
  [solana.wallet, { balance: '0', address: 'mine' }],
  [solana.tokens, []],
  ...stakes.map((key): [QueryKey, unknown] => [key, null]),
];

const priceOf = (usd: number): AssetPrice => ({ price: { usd, rates: { USD: 1 } } });
/**
 * By position: TON, the currency, SOL, USDY and gold.
 */
const allPrices: PriceTuple = [priceOf(2), 'USD', priceOf(100), priceOf(1.2), priceOf(3000)];
/**
 * The wrapper reads this variable when it draws, so a test can replace it beforehand.
 */
let prices = allPrices;
const wrapper = ({ children }: { children: ReactNode }) => (
  <QueryClientProvider client={queryClient}>
    <PriceContext value={prices}>{children}</PriceContext>
  </QueryClientProvider>
);

const draw = () => renderHook(() => useWalletBalance({ address, pubKey }), { wrapper }).result;

beforeEach(() => {
  // A request that never ends keeps an unread query waiting, without data and without an error.
  vi.stubGlobal('fetch', () => new Promise(() => {}));
});
afterEach(() => {
  prices = allPrices;
  cleanup();
  queryClient.clear();
  vi.unstubAllGlobals();
});

// Amounts are in TON at 2 $. The 3 that are asked back are still within the stake of 7, so they
// add nothing. 1.5 SOL at 100 $ are 75 TON. 10 USDY at 1.2 $ and 0.001 gold at 3,000 $ are 15 $,
// or 7.5 TON.
test.each<[string, QueryKey | undefined, unknown, string | undefined]>([
  ['nothing', undefined, undefined, '0'],
  ['coins', coins, holding('12.5'), '12.5'],
  [
    'a stake, a part of which is asked back',
    stakes[0],
    { ...position, balance: toNano('7'), pendingWithdraw: toNano('3') },
    '7',
  ],
  ['a deposit that waits', stakes[1], { ...position, pendingDeposit: toNano('5') }, '5'],
  ['a stake that is ready', stakes[2], { ...position, withdraw: toNano('5') }, '5'],
  ['staked USDe, which are savings', jettons, tsUsde, '5.5'],
  ['two requests to the liquid pool', liquid, shares({ 7: '4000000000', 9: '6000000000' }), '10'],
  ['unstaked USDe', usde, unstaked, '27.5'],
  ['SOL', solana.wallet, { balance: '1500000000', address: 'mine' }, '75'],
  ['USDC', solana.tokens, [token(SOLANA_USDC_MINT_MAINNET, '3000000')], '1.5'],
  ['USDY and gold', solana.tokens, [token(usdyMintAddress, '10000000'), token(XAUT0MintAddress, '1000')], '7.5'],
  ['a token without a price', solana.tokens, [token('somebody', '10000000')], '0'],
  ...nothing
    .slice(0, 7)
    .map(([key]): [string, QueryKey, undefined, undefined] => [
      `${key.slice(0, 2).join()} unread`,
      key,
      undefined,
      undefined,
    ]),
])('what a wallet is worth: %s', (_name, changed, answer, expected) => {
  // Skips the part under test, so that an unread case finds no data for it. The comparison is by
  // identity, which works because the cases reuse the key arrays of `nothing`.
  for (const [key, empty] of nothing) if (key !== changed) queryClient.setQueryData(key, empty);
  if (answer) queryClient.setQueryData(changed!, answer);
  // Undefined and 0n must not be mixed up: one is a total that isn't known, the other an empty
  // wallet.
  expect(draw().current).toBe(expected === undefined ? undefined : toNano(expected));
});

test('a token on Solana whose price is missing from the others counts nothing', () => {
  for (const [key, empty] of nothing) queryClient.setQueryData(key, empty);
  queryClient.setQueryData(solana.tokens, [token(usdyMintAddress, '10000000'), token(XAUT0MintAddress, '1000')]);
  // USDY costs 0 here and drops out, while 0.001 gold still gives 3 $, or 1.5 TON. The total
  // doesn't become undefined, as it does for an unread part.
  prices = [priceOf(2), 'USD', priceOf(100), priceOf(0), priceOf(3000)];
  expect(draw().current).toBe(toNano('1.5'));
});
