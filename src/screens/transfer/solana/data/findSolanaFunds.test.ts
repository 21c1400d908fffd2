/*
 * Checks on a local network that `findSolanaFunds` still reports USDC when its sources of
 * knowledge drop out one after another. The network starts once, `fetch` is routed to it, and the
 * sample account becomes the app's state. The faults add up, so the last check runs with both in
 * place. Afterwards the state, storage, query cache and `fetch` are put back for other tests.
 */
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { setAppState, type WalletAccount } from '@/core/appState/appState';
import { storage } from '@/core/stores/storage';
import { queryClient } from '@/sync/cache/queryClient';
import { WalletVersions } from '@/ton/wallets/versions';
import { sampleWallets } from '../../../../../localnet/people';
import { type Localnet, startLocalnet } from '../../../../../localnet/start';
import { fetchFrom } from '../../../../testing/fetchFrom';
import { findSolanaFunds } from './findSolanaFunds';

const { wallet, keys } = sampleWallets.v5R1;
const none = new Uint8Array(1);
const account: WalletAccount = {
  address: wallet.address,
  addressString: `${wallet.address}`,
  publicKey: keys.publicKey,
  version: WalletVersions.v5R1,
  secretKeyEnc: none,
  utilityKey: none,
};
let localnet: Localnet;

// Starting the network may take up to two minutes before this hook times out.
beforeAll(async () => {
  localnet = await startLocalnet({ port: 0, pace: 0 });
  vi.stubGlobal('fetch', fetchFrom(localnet));
  // The check returns null unless this is the last wallet of its key, so the state holds this one
  // alone.
  setAppState({ addresses: [account], selected: 0 }, false);
}, 120_000);
afterAll(() => {
  setAppState(null, false);
  storage.clearAll();
  queryClient.clear();
  vi.unstubAllGlobals();
  return localnet.close();
});

test("what a key holds stops a deletion, also where one node and the service's list know of nothing", async () => {
  const find = () => findSolanaFunds(account, { isTestnet: false });
  expect(await find()).toMatchObject({ title: expect.stringContaining('USDC') });
  await localnet.control.fault({ path: '/solana/tokens', status: 200, body: [], times: 1e6 });
  const path = '/solana-rpc/provider/mainnet/getAccountInfo';
  // A null value is a valid answer, not a failure: `accountAt` then has to ask the other node,
  // which still knows the token account.
  await localnet.control.fault({
    path,
    status: 200,
    body: { result: { context: { slot: 1 }, value: null } },
    times: 1e6,
  });
  expect(await find()).toMatchObject({ title: expect.stringContaining('USDC') });
});
