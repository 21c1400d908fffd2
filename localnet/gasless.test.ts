/*
 * Sends signed jetton transfers through the service's gasless relay and checks what it accepts,
 * refuses and puts on the chain, then looks at payloads for unclaimed jettons. The tests share one
 * localnet without a reset, so balances, the clock and the relay's commission carry over from one
 * to the next. The wallet gets dollars but no coins, so it depends on the relay to carry its
 * transfers.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import type { Address } from '@/ton/address';
import { toHex } from '@/ton/bytes';
import { beginCell } from '@/ton/cell/Builder';
import { Cell } from '@/ton/cell/Cell';
import { external, type Message, storeMessage, storeMessageRelaxed } from '@/ton/tlb/message';
import { people, sampleWallets } from './people';
import { relayAddress } from './services/gasless';
import { type Localnet, startLocalnet } from './start';
import { dollarMaster } from './ton/genesis';
import { jettonsOf, jettonTransfer, walletOf } from './ton/jettons';

const { wallet, keys } = sampleWallets.v5R1;
const { alice } = people;
const master = dollarMaster.mainnet;
const owner = wallet.address;

let localnet: Localnet;

beforeAll(async () => {
  // The clock stands still unless a test advances it, so the relay's waiting time can be checked
  // to the second.
  localnet = await startLocalnet({ port: 0, seeded: false, pace: 0, now: () => 1_800_000_000 });
  await localnet.control.fund({ address: owner.toString(), amount: '1000000', jetton: master.toString() });
  await localnet.control.blocks();
});
afterAll(() => localnet.close());

async function ask(path: string, body?: unknown) {
  const request = body === undefined ? {} : { method: 'POST', body: JSON.stringify(body) };
  return (await fetch(localnet.urls.service + path, request)).json();
}

const chain = () => localnet.world.ton.mainnet;
/**
 * The jetton wallet is looked up on the chain, so the funding must already be in a block when this
 * is called.
 */
const dollars = (to: Address, amount: bigint) =>
  jettonTransfer({ wallet: walletOf(chain(), master, owner)!, from: owner, to, amount });

/**
 * The claimed public key and the signing key are separate options, so that a test can make either
 * one wrong. The timeout follows the localnet's clock, not the real one. `init` goes along because
 * the wallet may not be deployed yet.
 */
function send(messages: Message[], { seqno = 0, secretKey = keys.secretKey, publicKey = keys.publicKey } = {}) {
  const timeout = localnet.world.now() + 300;
  const body = wallet.signTransfer({ seqno, secretKey, timeout, sendMode: 3, messages, authType: 'internal' });
  const request = beginCell().storeWritable(storeMessage(external({ to: owner, init: wallet.init, body })));
  return ask('/gasless/mainnet/send', { wallet_public_key: toHex(publicKey), boc: toHex(request.endCell().toBoc()) });
}

test('the relay carries what is signed and paid for, once in three minutes, for a wallet without coins', async () => {
  const payment = dollars(alice.wallet.address, 100n);
  const paid = [payment, dollars(relayAddress, 50_000n)];
  // One refusal for each check: a foreign public key, a foreign signature, a commission one unit
  // short of 50,000, and a total of 100 + 50,000 + 950,000 = 1,000,100 against a balance of
  // 1,000,000. None of them starts the cooldown, since the correct request right after them
  // succeeds.
  const refusals = [
    await send(paid, { publicKey: alice.keys.publicKey }),
    await send(paid, { secretKey: alice.keys.secretKey }),
    await send([payment, dollars(relayAddress, 49_999n)]),
    await send([...paid, dollars(alice.wallet.address, 950_000n)]),
  ];
  expect(refusals.map(({ error }) => error)).toEqual([
    'The key is not that of this wallet',
    'The signature is wrong',
    'The commission is not paid',
    'not-enough',
  ]);

  expect(await send(paid)).toEqual({ ok: true });
  await localnet.control.blocks();
  const balances = [alice.wallet.address, relayAddress].map((address) => jettonsOf(chain(), address)[0]?.balance);
  expect(balances).toEqual([100n, 50_000n]);

  // One second short of the 180 that must pass. The refused attempt doesn't start the wait again,
  // so a single further second is enough.
  await localnet.control.clock({ advance: 179 });
  expect(await send(paid, { seqno: 1 })).toEqual({ ok: false, error: 'cooldown' });
  await localnet.control.clock({ advance: 1 });
  expect(await send(paid, { seqno: 1 })).toEqual({ ok: true });
});

test('an estimate is refused when the balance does not cover the commission', async () => {
  // One unit more than the wallet was ever given, so the outcome doesn't depend on what the first
  // test spent.
  await localnet.control.relay({ commission: '1000001' });
  const boc = toHex(
    beginCell()
      .storeWritable(storeMessageRelaxed(dollars(owner, 1n)))
      .endCell()
      .toBoc(),
  );
  const data = { wallet_address: owner.toRawString(), wallet_public_key: toHex(keys.publicKey), messages: [{ boc }] };
  const answer = await ask('/gasless/mainnet/estimate', { master: master.toRawString(), data });
  expect(answer).toEqual({ ok: false, error: 'not-enough' });
});

test('only an unclaimed share has a payload, whose state is that of its jetton wallet', async () => {
  const { address: jetton } = await localnet.control.jetton({ name: 'Drop' });
  const path = `/mintless/jettons/${jetton}/transfer/${owner}/payload`;
  expect(await ask(path)).toEqual({ customPayload: null, stateInit: null });

  await localnet.control.fund({ address: owner.toString(), amount: '5', jetton, unclaimed: true });
  await localnet.control.blocks();
  const { customPayload, stateInit } = await ask(path);
  expect(customPayload).toBeTruthy();
  // An account's address holds the hash of its initial state, so the two must agree. They are
  // compared as hex because `toContain` would compare byte arrays by identity, and the owner also
  // has a dollar wallet in the list.
  expect(jettonsOf(chain(), owner).map(({ wallet }) => toHex(wallet.hash))).toContain(
    toHex(Cell.fromBase64(stateInit).hash()),
  );
});
