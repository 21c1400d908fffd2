/*
 * Checks the seeded world from outside, as an app would see it. One localnet serves the whole
 * file; `ask` talks to its service host, while `clientOf` and `accountOf` read the two chains. No
 * test calls a control, so they don't depend on each other's order. The expected amounts follow
 * from the events in `seed`, and a change there has to be carried over here.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import type { Address } from '@/ton/address';
import { fromBase64, toBase64, toHex } from '@/ton/bytes';
import { TonClient4 } from '@/ton/client/TonClient4';
import { DNS_CATEGORY_WALLET } from '@/ton/dns/records';
import { resolveDomain } from '@/ton/dns/resolveDomain';
import type { Transaction } from '@/ton/tlb/transaction';
import { hardwareAccounts } from './hardware/models';
import { people, sampleWallets } from './people';
import { type Localnet, startLocalnet } from './start';
import { dnsRootAddress } from './ton/config';

const now = 1_790_000_000;
const { v5R1, v5R1Testnet, v4R2, v3R2, v1R1 } = sampleWallets;
const { alice, restricted, spammer, changelly } = people;

let localnet: Localnet;
beforeAll(async () => {
  // Port 0 lets the system pick a free port, so addresses must come from `localnet.urls`.
  localnet = await startLocalnet({ port: 0, pace: 0, now: () => now });
});
afterAll(() => localnet.close());

const clientOf = (network: 'mainnet' | 'testnet') => new TonClient4({ endpoint: localnet.urls[network] });

/**
 * Only a missing body makes a GET; even `null` would be posted. The answer is parsed whatever its
 * status, so an empty one throws.
 */
async function ask(path: string, body?: unknown) {
  const request = body === undefined ? {} : { method: 'POST', body: JSON.stringify(body) };
  return (await fetch(localnet.urls.service + path, request)).json();
}

async function accountOf(address: Address, network: 'mainnet' | 'testnet' = 'mainnet') {
  // An account is read as of one block, so the newest block's number has to be fetched first.
  const client = clientOf(network);
  const { last } = await client.getLastBlock();
  return (await client.getAccountLite(last.seqno, address)).account;
}

test('the sample phrase owns wallets with round balances', async () => {
  expect(v5R1.wallet.address.toString()).toBe('EQDektQakreOQrPMunXcSMiGdK6trmwpcXQrjnecRcTS2nkZ');
  const coins = async (...args: Parameters<typeof accountOf>) => (await accountOf(...args)).balance.coins;
  expect(await coins(v5R1.wallet.address)).toBe('250000000000');
  expect(await coins(v4R2.wallet.address)).toBe('12500000000');
  expect(await coins(hardwareAccounts.first.wallet.address)).toBe('25000000000');
  expect(await coins(v5R1Testnet.wallet.address, 'testnet')).toBe('100000000000');

  // This route goes by public key, not address. v3R2 is still uninit because the seed only pays
  // it, while v1R1 has also sent money.
  const old = await ask(`/balances/old/${toHex(v5R1.keys.publicKey)}`);
  expect(old.totalBalance).toBe('4000000000');
  expect(old.accounts).toMatchObject([
    { address: `${v1R1.wallet.address}`, state: { type: 'active' }, balance: { coins: '1000000000' } },
    { address: `${v3R2.wallet.address}`, state: { type: 'uninit' }, balance: { coins: '3000000000' } },
  ]);
});

test('forty transactions of forty days follow from each other by hash', async () => {
  const { address } = v5R1.wallet;
  const history: Transaction[] = [];
  let { last } = await accountOf(address);
  // Walks from the newest transaction to the oldest. The last one of each page names its
  // predecessor, where the next page starts, so nothing is read twice. An lt of 0 means that there
  // is no predecessor.
  while (last && last.lt !== '0') {
    const page = await clientOf('mainnet').getAccountTransactions(address, BigInt(last.lt), fromBase64(last.hash));
    expect(toBase64(page[0]!.tx.hash)).toBe(last.hash);
    history.push(...page.map(({ tx }) => tx));
    const { prevTransactionLt, prevTransactionHash } = history.at(-1)!;
    last = { lt: `${prevTransactionLt}`, hash: toBase64(prevTransactionHash) };
  }
  expect(history).toHaveLength(40);
  // `slice(1)` shifts the index by one: index 0 comes with the hash of `history[1]`, which
  // `history[0]` must name as its previous one.
  for (const [index, { hash }] of history.slice(1).entries()) expect(history[index]!.prevTransactionHash).toEqual(hash);
  const days = [history.at(-1)!, history[0]!].map((one) => (now - one.now) / 86_400);
  // A precision of 1 allows 0.05 days, or 72 minutes, either way.
  expect(days).toEqual([expect.closeTo(39.8, 1), expect.closeTo(0.3, 1)]);
  const bounced = history.filter(({ inMessage }) => inMessage?.info.type === 'internal' && inMessage.info.bounced);
  expect(bounced).toHaveLength(1);
});

test('the wallet holds tokens of every kind', async () => {
  const { hints } = await ask(`/hints/full/${v5R1.wallet.address}`);
  const held = hints.map((hint: { balance: string; jetton: { symbol: string; verification: string } }) => [
    hint.jetton.symbol,
    hint.balance,
    hint.jetton.verification,
  ]);
  // The first balance is 1500 received less 200 and 50 sent, at six decimals. The last token has
  // the same symbol, and only its verification tells them apart here.
  expect(held).toEqual([
    ['USD₮', '1250000000', 'whitelist'],
    ['stREZA', '42000000000', 'whitelist'],
    ['BEAN', '25000', 'whitelist'],
    ['BOAT', '1000000000000', 'none'],
    ['USD₮', '5000000000', 'none'],
  ]);
  // An empty image is passed on as '' without a request.
  const pictures = await Promise.all(
    hints.map(async ({ jetton }: { jetton: { image: string } }) => jetton.image && (await fetch(jetton.image)).status),
  );
  expect(pictures).toEqual([200, 200, 200, '', 400]);
  expect(await ask(`/hints/extra/${v5R1.wallet.address}`)).toMatchObject([{ amount: '1500000000' }]);
  const testAddress = v5R1Testnet.wallet.address.toString({ testOnly: true });
  const { hints: onTestnet } = await ask(`/hints/full/${testAddress}?isTestnet=true`);
  expect(onTestnet).toMatchObject([{ balance: '500000000' }]);
});

test('people are known by their names and their reputation', async () => {
  // Runs each step once, so a failure shows at once.
  const retry = { retry: <T>(_: string, step: () => T) => step() };
  const found = await resolveDomain(clientOf('mainnet'), dnsRootAddress, 'alice.ton', DNS_CATEGORY_WALLET, retry);
  expect(found?.equals(alice.wallet.address)).toBe(true);
  expect(await ask('/config')).toEqual({
    wallets: { restrict_send: [`${restricted.wallet.address}`], spam: [`${spammer.wallet.address}`] },
  });
  const check = (address: Address) => ask('/service-address/check', { address: `${address}` });
  expect(await check(changelly.wallet.address)).toMatchObject({ ok: true, found: true, service: 'changelly' });
  expect(await check(alice.wallet.address)).toEqual({ ok: true, found: false });
  const info = { name: 'Wallet V4R2', kind: 'wallet', version: 'v4R2' };
  expect(await ask(`/contract/info/${alice.wallet.address}`)).toEqual(info);
});
