/*
 * Checks the Solana reads (mint decimals, account holdings and the token list) against a local
 * network that is started once and shared by all tests. The global `fetch` is rerouted, so the
 * code under test runs unchanged while its calls to the service land on that network. Tests bend
 * the service's answers with `control.fault`, set before the read that should meet it, or change
 * the chain directly through `solanaChain`.
 */
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { settings } from '@/core/settings';
import { TOKEN_PROGRAM } from '@/solana/tokenAccounts';
import { solTransfer } from '../../../localnet/solana/payers';
import { solanaChain } from '../../../localnet/solana/SolanaChain';
import { airdroppedMint, solanaPeople } from '../../../localnet/solana/seed';
import { mints, tokenAccountOf } from '../../../localnet/solana/tokens';
import { type Localnet, startLocalnet } from '../../../localnet/start';
import { queryClient } from '../cache/queryClient';
import { guardedSolanaTokens } from '../jettons/solanaTokens';
import { accountHoldingsQuery } from './accountHoldings';
import { mintInfo } from './mintInfo';
import { fetchSolanaTokens } from './useSolanaTokens';

const mainnet = { isTestnet: false };
const me = solanaPeople.me.address;
let localnet: Localnet;

beforeAll(async () => {
  localnet = await startLocalnet({ port: 0, pace: 0 });
  // Taken before the stub goes in: the stub calls it, and would otherwise call itself without end.
  const { fetch } = globalThis;
  vi.stubGlobal('fetch', (url: string, init: RequestInit) =>
    fetch(url.replace(settings.SERVICE_URL, localnet.urls.service), init),
  );
}, 120_000);
afterAll(() => {
  queryClient.clear();
  return localnet.close();
});

test('decimals are read from the mint, also while the provider is down, and from nothing else', async () => {
  await localnet.control.fault({ path: '/solana-rpc/provider', status: 429, times: 1e6 });
  expect(await mintInfo(airdroppedMint, mainnet)).toEqual({ decimals: 4, program: TOKEN_PROGRAM });
  // A wallet, a token account, and an address where no account exists, since owner and mint are
  // swapped.
  for (const other of [me, tokenAccountOf(me, airdroppedMint), tokenAccountOf(airdroppedMint, me)]) {
    await expect(mintInfo(other, mainnet)).rejects.toThrow('no mint');
  }
});

test('an account is read with its tokens, and with what it has beyond its rent', async () => {
  const account = tokenAccountOf(me, mints.usdc);
  const chain = solanaChain(localnet.world);
  // With a `staleTime` of 0 each call reads the chain again instead of answering from the shared
  // cache.
  const holdings = (address: string) =>
    queryClient.fetchQuery({ ...accountHoldingsQuery(address, mainnet), staleTime: 0 });
  // A token account has 165 bytes. The 7 lamports sent next are all that it holds beyond the rent
  // for that size, hence an excess of 7.
  const rent = chain.machine.minimumBalanceForRentExemption(165n);
  chain.act(solanaPeople.alice, solTransfer(solanaPeople.alice.address, account, 7n));
  const tokens = { mint: mints.usdc, owner: me, tokens: 125_000_000n };
  expect(await holdings(account)).toEqual({ lamports: rent + 7n, excess: 7n, ...tokens });
  // `toEqual` also fails on additional members that have a value, so this shows that a plain
  // wallet gets no mint, owner or tokens.
  expect(await holdings(me)).toEqual({ lamports: 2_000_000_000n, excess: expect.any(BigInt) });
  expect(await holdings(tokenAccountOf(airdroppedMint, me))).toBeNull();
});

test("the service's list can neither rename a known token nor say what a unit of any is", async () => {
  const gift = { symbol: 'GIFT', name: 'Gift', decimals: 2, amount: '125000000' };
  const known = ['USDC', 'USDT', 'wSOL'].map(
    (ticker) => [...guardedSolanaTokens].find(([, { symbol }]) => symbol === ticker)![0],
  );
  const body = [...known, airdroppedMint].map((address) => ({ ...gift, address }));
  await localnet.control.fault({ path: '/solana/tokens', status: 200, body });
  const tokens = await fetchSolanaTokens(me, mainnet);
  expect(tokens.map(({ symbol, name }) => `${symbol} ${name}`)).toEqual([
    'USDC USD Coin',
    'USDT Tether USD',
    'wSOL Wrapped SOL',
    'GIFT Gift',
  ]);
  // The list claims 2 decimals, while the first test reads 4 from the mint: 125000000 units would
  // show as 1,250,000 instead of 12,500.
  expect(tokens.some((token) => 'decimals' in token)).toBe(false);
});

test('a token that nobody can read hides no other, unless a sum needs it', async () => {
  const usdc = { address: mints.usdc, symbol: 'USDC', name: 'USD Coin', amount: '125000000' };
  const read = async (body: unknown) => {
    await localnet.control.fault({ path: '/solana/tokens', status: 200, body });
    return fetchSolanaTokens(me, mainnet);
  };
  // `toMatchObject` compares the length of arrays too, so the nameless token has to be gone, not
  // just tolerated.
  expect(await read([{ ...usdc, address: airdroppedMint, name: null }, usdc])).toMatchObject([usdc]);
  // Here the whole read fails, rather than giving a list that silently lacks the USDC.
  for (const answer of [[{ ...usdc, amount: null }], [{ ...usdc, address: undefined }], {}, null]) {
    await expect(read(answer)).rejects.toThrow('Invalid response');
  }
});

test("a stranger's symbol can't add a line to a notice, or turn its amount around", async () => {
  // A line break, and the character that makes the text after it run from right to left.
  const token = { address: airdroppedMint, symbol: 'X\nSent\u202e', name: 'Gift', decimals: 0, amount: '1' };
  await localnet.control.fault({ path: '/solana/tokens', status: 200, body: [token] });
  expect(await fetchSolanaTokens(me, mainnet)).toMatchObject([{ symbol: 'XSent' }]);
});
