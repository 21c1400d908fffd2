/*
 * Loads one transfer confirmation against a local network and counts the account reads that reach
 * it. The global fetch is replaced for the duration, so the app's own loading code runs unchanged
 * but talks to the local network. The last block and the config have to be there before
 * `loadTransfer` is called.
 */
import type { WalletAccount } from '@/core/appState/appState';
import { LoadRefusal, loadTransfer } from '@/screens/transfer/confirm/data/loadTransfer';
import { setLastBlock } from '@/sync/blocks/lastBlock';
import { fetchConfigQueryFn } from '@/sync/chain/chainConfig';
import { clients } from '@/sync/chain/clients';
import { WalletVersions } from '@/ton/wallets/versions';
import { people, sampleWallets } from '../../localnet/people';
import { startLocalnet } from '../../localnet/start';
import { fetchFrom } from '../../src/testing/fetchFrom';

/** How often the confirmation reads an account for a batch of so many messages to three recipients. */
export async function confirmationReads(count: number): Promise<number> {
  const localnet = await startLocalnet({ port: 0, pace: 0 });
  const { fetch } = globalThis;
  Object.assign(globalThis, { fetch: fetchFrom(localnet) });
  const network = { isTestnet: false };
  setLastBlock(network, localnet.world.ton.mainnet.newest.seqno);
  const config = await fetchConfigQueryFn(clients.ton.mainnet, false)();

  const { address, publicKey } = sampleWallets.v5R1.wallet;
  const account = { address, publicKey, version: WalletVersions.v5R1 } as WalletAccount;
  const recipients = [people.alice, people.boris, people.exchange];
  // Messages 0 and 3 both go to alice, first in the bounceable form and then in the other, so each
  // recipient appears under two spellings in a large batch.
  const messages = Array.from({ length: count }, (_, index) => ({
    target: recipients[index % 3]!.wallet.address.toString({ bounceable: index % 2 === 0 }),
    amount: 1n,
    amountAll: false,
    payload: null,
    stateInit: null,
  }));
  // Reading the counts starts them afresh, which leaves out the request for the config.
  await localnet.control.requests();
  const loaded = await loadTransfer(
    { account, network, order: { type: 'order', messages } },
    { config, relay: null, bounceableFormat: true, signal: new AbortController().signal },
  );
  const requests = Object.entries(await localnet.control.requests());
  Object.assign(globalThis, { fetch });
  await localnet.close();
  // Thrown only now, so that a refusal too finds fetch restored and the network closed.
  if (loaded instanceof LoadRefusal) throw new Error(loaded.title);
  // Matches an account at a block, with or without /lite, but no longer path.
  const reads = requests.filter(([path]) => /^\/block\/\d+\/[\w-]{48}(\/lite)?$/.test(path));
  return reads.reduce((sum, [, times]) => sum + times, 0);
}
