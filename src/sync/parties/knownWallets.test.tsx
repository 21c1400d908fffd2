/*
 * Checks how addresses from the settings and from the app configuration end up in the maps of
 * known wallets and pools. The first test hands a made-up list to the function that builds the
 * entries. The second puts a configuration into the shared query cache and reads both hooks
 * through a provider on that same client, then empties the cache again.
 */
import { QueryClientProvider } from '@tanstack/react-query';
import { renderHook } from '@testing-library/react';
import type { ReactNode } from 'react';
import { expect, test } from 'vitest';
import { settings } from '@/core/settings';
import { Address } from '@/ton/address';
import { queries } from '../cache/queries';
import { queryClient } from '../cache/queryClient';
import { mainnetParties } from './knownParties';
import { useKnownPools } from './knownPools';
import { knownWalletsOf, useKnownWallets } from './knownWallets';

const address = (byte: number) => new Address(0, new Uint8Array(32).fill(byte));

test('a party is found under the one form of each of its addresses', () => {
  const raw = address(1).toRawString();
  const notBounceable = address(2).toString({ bounceable: false });
  // `okx` stands twice and both values count. `nothing` does not parse as an address, so it gives
  // no entry.
  const listed = `okx=${raw}&okx=${notBounceable}&fragment=nothing&dex=${address(3)}&dex.name=A%20dex&company=${address(4)}`;
  // Binance claims address 1 as well. The party that stands later in `mainnetParties` overwrites
  // the entry, whatever the order in the text, while the key keeps its first place in the map.
  const known = knownWalletsOf(mainnetParties, `${listed}&binance=${raw}&binance.picture=https%3A%2F%2Fa.b%2Fc`, false);
  expect([...known].map(([key, { name, requireMemo }]) => [key, name, requireMemo])).toEqual([
    [address(1).toString(), 'Binance', true],
    [address(2).toString(), 'OKX', true],
    [address(3).toString(), 'A dex', true],
  ]);
  expect(known.get(address(1).toString())?.ic).toEqual({ uri: 'https://a.b/c' });
  expect([...knownWalletsOf(mainnetParties, `okx=${raw}`, true).keys()]).toEqual([
    address(1).toString({ testOnly: true }),
  ]);
});

test('the app configuration adds to the parties that the app knows, and renames none', () => {
  // Both texts serve as map keys further down, so the settings have to hold them in the bounceable
  // friendly form.
  const exchange = new URLSearchParams(settings.KNOWN_WALLETS).get('okx')!;
  const pool = settings.LIQUID_POOL_ADDRESS;
  // The vault gets the exchange's address and the tsUSDe master the liquid pool's, so each address
  // has two candidates for its name.
  const resources = { 'staking.ethena.usdeVault': exchange, 'staking.ethena.tsUSDeMinter': pool };
  queryClient.setQueryData(queries.appConfig('mainnet'), { resources });
  const wrapper = ({ children }: { children: ReactNode }) => (
    <QueryClientProvider client={queryClient}>{children}</QueryClientProvider>
  );
  const { result } = renderHook(() => ({ wallets: useKnownWallets(false), pools: useKnownPools(false) }), { wrapper });
  const { wallets, pools } = result.current;
  expect(wallets.get(exchange)).toMatchObject({ name: 'OKX', requireMemo: true });
  expect(pools.get(pool)?.name).toBe('Veskar Liquid');
  queryClient.clear();
});
