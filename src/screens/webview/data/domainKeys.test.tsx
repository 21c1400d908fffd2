/*
 * Tests the keys that a wallet holds for single domains: how they are made, stored, read back and
 * used in the script given to a page. The raw storage entry is read and written directly, to check
 * what is kept there and to set up older or damaged contents.
 */
import { beforeEach, expect, test } from 'vitest';
import { storagePersistence } from '@/core/stores/storage';
import { loadDeviceKey } from '@/platform/deviceKey';
import { WalletVersions } from '@/ton/wallets/versions';
import { sampleWallets } from '../../../../localnet/people';
import { verifyDomain } from '../../../../localnet/tonconnect/verify';
import { injectSourceFromDomain } from '../engine/injectSourceFromDomain';
import { clearDomainKeysState, createDomainKeyIfNeeded, type DomainKey, getDomainKey } from './domainKeys';

const { keys, wallet } = sampleWallets.v4R2;
const v4 = { publicKey: keys.publicKey, version: WalletVersions.v4R2 };
/**
 * The same public key under another wallet version gives another address, and so a separate set of
 * domain keys.
 */
const v5 = { publicKey: keys.publicKey, version: WalletVersions.v5R1 };
const entry = `${wallet.address.toString()}/domainKeys`;
/**
 * Plays a user who cancels. Where a key is expected all the same, it also shows that the wallet's
 * keys weren't needed.
 */
const refuse = () => Promise.reject('canceled');

const create = (host: string, more?: object) =>
  createDomainKeyIfNeeded({
    host,
    account: v4,
    isTestnet: false,
    openKeys: () => ({ keyPair: keys, mnemonics: [] }),
    ...more,
  });

// Emptied before each test, since a key left by an earlier one would be returned without asking
// for consent.
beforeEach(async () => {
  await loadDeviceKey();
  storagePersistence.clearAll();
});

test.each([
  [v4, false],
  [v5, false],
  [v5, true],
])("a page's server traces its configuration to the wallet (%#)", async (account, isTestnet) => {
  const domain = 'app.test:8443';
  const safeArea = { top: 0, right: 0, bottom: 0, left: 0 };
  const source = () => injectSourceFromDomain(domain, { account, isTestnet, bounceable: false, safeArea });
  expect(source()).toBe('');

  // The host is given in mixed case and with a port, while the script is asked for in lower case.
  // Both must lead to the same key.
  const { secret } = (await create('App.Test:8443', { account, isTestnet })) as DomainKey;
  const page: Record<string, { config: { time: number } }> = {};
  // The script runs with a plain object as its window, so what it sets can be read from there.
  new Function('window', source())(page);
  const { config } = page['quillon-x']!;
  const expected = { domain, now: Date.now() / 1000 };
  expect(verifyDomain({ config }, expected)).toEqual({ ok: true });
  // A time moved by one second must no longer verify, which shows that the proof covers it.
  expect(verifyDomain({ config: { ...config, time: config.time + 1 } }, expected)).toMatchObject({ ok: false });
  expect(source()).not.toContain(secret);
});

test('a key is made once, with the consent of the user, and stored sealed for its wallet alone', async () => {
  // This host is also the name of a property that plain objects inherit. A careless lookup would
  // find that and take it for a stored key.
  expect(await create('constructor', { openKeys: refuse })).toBe(false);
  expect(storagePersistence.getString(entry)).toBeUndefined();

  const key = (await create('app.test')) as DomainKey;
  expect(await create('app.test', { openKeys: refuse })).toEqual(key);
  expect(getDomainKey('constructor', wallet.address)).toBeUndefined();
  expect(storagePersistence.getString(entry)).not.toContain(key.secret);

  const other = await create('app.test', { account: v5 });
  expect(other).not.toEqual(key);
  // Clearing one address must leave the other wallet's key for the same host in place.
  clearDomainKeysState(wallet.address);
  expect(getDomainKey('app.test', wallet.address)).toBeUndefined();
  expect(getDomainKey('app.test', sampleWallets.v5R1.wallet.address)).toEqual(other);
});

test('plain text is read and sealed at the next change; what is damaged is dropped alone', async () => {
  const key = (await create('app.test')) as DomainKey;
  // One sound entry, one null and one whose secret is too short, written as unsealed JSON.
  storagePersistence.set(
    entry,
    JSON.stringify({ 'old.test': key, 'empty.test': null, 'cut.test': { ...key, secret: 'AA' } }),
  );
  // Adding a key rewrites the entry, which seals the older one along with the new.
  await create('new.test');
  const hosts = ['old.test', 'empty.test', 'cut.test', 'new.test'];
  expect(hosts.filter((host) => getDomainKey(host, wallet.address))).toEqual(['old.test', 'new.test']);
  expect(storagePersistence.getString(entry)).not.toContain(key.secret);

  // Text that can't be parsed counts as no keys and must not throw.
  storagePersistence.set(entry, '{');
  expect(getDomainKey('old.test', wallet.address)).toBeUndefined();
});
