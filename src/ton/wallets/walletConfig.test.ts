/*
 * Checks the line of text that describes a wallet, for both contract versions and both networks,
 * and then the `ConfigStore` that writes and reads such lines.
 */
import { expect, test } from 'vitest';
import { Address } from '../address';
import { toHex } from '../bytes';
import { ConfigStore } from './ConfigStore';
import { contractFromPublicKey } from './contractFromPublicKey';
import { WalletContractV5R1 } from './v5r1/WalletContractV5R1';
import { WalletVersions } from './versions';
import { walletConfigFromContract } from './walletConfig';

const publicKey = new Uint8Array(32).fill(0xab);

// The v4 id is the same on both networks. The v5 id has the network mixed in by XOR, so it differs
// between them.
test.each([
  [WalletVersions.v4R2, false, 698983191, 'org.ton.wallets.v4'],
  [WalletVersions.v4R2, true, 698983191, 'org.ton.wallets.v4'],
  [WalletVersions.v5R1, false, 2147483409, 'org.ton.wallets.v5'],
  [WalletVersions.v5R1, true, 2147483645, 'org.ton.wallets.v5'],
])('describes a wallet of version %s, testnet %s', (version, isTestnet, walletId, type) => {
  const walletConfig = `wc=0,pk=${toHex(publicKey)},walletId=${walletId}`;
  expect(walletConfigFromContract(contractFromPublicKey(publicKey, version, isTestnet))).toEqual({
    walletConfig,
    type,
  });
});

test('describes a wallet with a context of its own', () => {
  // A context that is a plain number names no workchain, so `wc` falls back to 0. The id is 5 ^
  // -239 = -236.
  const contract = WalletContractV5R1.create({ publicKey, walletId: { context: 5 } });
  expect(walletConfigFromContract(contract).walletConfig).toMatch(/^wc=0,.*,walletId=-236$/);
});

test('a configuration reads back and keeps its order', () => {
  const store = new ConfigStore('b=1,a=ff00');
  const address = new Address(0, publicKey);
  store.setAddress('owner', address);
  // Setting a key that exists keeps its place, so `b` stays first, while the new `owner` goes to
  // the end.
  store.setInt('b', -2);
  expect(store.save()).toBe(`b=-2,a=ff00,owner=${address}`);
  expect(store.getInt('b')).toBe(-2);
  expect(store.getBuffer('a')).toEqual(Uint8Array.of(255, 0));
  expect(store.getAddress('owner').equals(address)).toBe(true);
  expect(() => store.getString('none')).toThrow('Unable to find key none');
});

// In turn: no equals sign, two of them, a key given twice, and an empty entry after the last
// comma.
test.each(['a', 'a=1=2', 'a=1,a=2', 'a=1,'])('refuses the configuration %s', (source) => {
  expect(() => new ConfigStore(source)).toThrow('Mailformed input');
});

test('refuses values that would read back as further entries', () => {
  const store = new ConfigStore();
  expect(() => store.setString('name', 'x,wc=-1')).toThrow('Mailformed input');
  // The refused value has left no entry behind.
  expect(store.save()).toBe('');
});
