/*
 * Follows one outgoing request through the service's HTTP routes on a local network that starts
 * empty. The steps depend on their order: the status is asked before and after a block is made,
 * and the `lt` and hash found in the history then serve to query the older routes and the explorer
 * page.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { fromBase64, toHex } from '@/ton/bytes';
import { internal } from '@/ton/tlb/message';
import { people, sendFrom } from '../people';
import { type Localnet, startLocalnet } from '../start';

const { alice, boris } = people;
const address = `${alice.wallet.address}`;

let localnet: Localnet;
beforeAll(async () => {
  localnet = await startLocalnet({ port: 0, seeded: false, pace: 0 });
  await localnet.control.fund({ address, amount: '1000000000' });
  await localnet.control.blocks();
});
afterAll(() => localnet.close());

async function ask(path: string, body: object) {
  const response = await fetch(localnet.urls.service + path, { method: 'POST', body: JSON.stringify(body) });
  // Failures come back as the bare status number, so a test can compare them with `toBe(400)`.
  return response.ok ? response.json() : response.status;
}

test('a request is followed from its wait to its page, and one that sent nothing has failed', async () => {
  const chain = localnet.world.ton.mainnet;
  let txHash = '';
  // Inherits everything from the real chain and overrides `send` alone, to learn the message's
  // hash on its way through.
  const watched = Object.assign(Object.create(chain), {
    send: (message: Parameters<typeof chain.send>[0]) => {
      txHash = toHex(message.hash());
      chain.send(message);
    },
  });
  // Asks for 10^12 nanotons from a wallet funded with 10^9, so the request is accepted but can't
  // pay anything out.
  sendFrom(watched, alice, localnet.world.now(), internal({ to: boris.wallet.address, value: 10n ** 12n }));
  const status = (network = 'mainnet') => ask(`/ton/transactions/status/${network}`, { txHash });
  // No block has been made since sending, so mainnet still reports progress, while testnet knows
  // nothing of the hash.
  expect([await status(), await status('testnet')]).toEqual([{ found: true, inProgress: true }, { found: false }]);

  await localnet.control.blocks();
  const account = { tonAddress: address };
  const [{ data }] = (await ask('/transactions/v3', { account, network: 'mainnet', cursor: {}, limit: 1 })).data;
  expect(data.parsed).toMatchObject({ kind: 'out', status: 'failed', seqno: 0 });
  expect(await status()).toEqual({ found: true, lt: data.lt, timestamp: data.time });

  const ton = { lt: data.lt, hash: data.hash };
  expect((await ask(`/transactions/${address}`, ton)).transactions).toHaveLength(2);
  // A transaction of another account gives an empty list, unlike an unreadable address, which
  // gives 400.
  expect(await ask(`/transactions/${boris.wallet.address}`, ton)).toEqual({ transactions: [] });
  expect(await ask('/transactions/nobody', ton)).toBe(400);
  expect(await ask(`/transactions/v2/${boris.wallet.address}`, { cursor: { ton } })).toBe(400);

  const page = (hex: string) => fetch(`${localnet.urls.service}/explorer/transaction/${hex}`);
  // The history gives hashes in base64, while the explorer's path takes hex.
  expect(await (await page(toHex(fromBase64(data.hash)))).text()).toContain(address);
  expect((await page('0'.repeat(64))).status).toBe(404);
});
