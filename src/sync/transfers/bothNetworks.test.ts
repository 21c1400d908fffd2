/*
 * Runs a wallet's "send everything" transfer on testnet against a local chain that has both
 * networks, then replays the same signed body on mainnet. `openTransfers.post` must refuse exactly
 * those rows whose replay mainnet would accept. Each row first brings the wallet to a given
 * balance and sequence number on both networks, since the refusal is decided from these.
 */
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { buildTransfer, externalMessage, transferTimeout } from '@/screens/transfer/data/buildTransfer';
import { fetchFrom } from '@/testing/fetchFrom';
import { personOf } from '@/testing/paymentRig';
import { toNano } from '@/ton/coins';
import { contractFromPublicKey } from '@/ton/wallets/contractFromPublicKey';
import { WalletVersions } from '@/ton/wallets/versions';
import { people, sendFrom } from '../../../localnet/people';
import { type Localnet, startLocalnet } from '../../../localnet/start';
import { pay } from '../../../localnet/ton/treasury';
import { openTransfers } from './openTransfers';

const { v4R2, v5R1 } = WalletVersions;
const testnet = { isTestnet: true };
const faucet = people.alice.wallet.address;
let localnet: Localnet;

beforeAll(async () => {
  localnet = await startLocalnet({ port: 0, pace: 100 });
  vi.stubGlobal('fetch', fetchFrom(localnet));
}, 60_000);
afterAll(() => localnet.close());

/** `null` for a wallet without coins. */
test.each([
  ['of the same number on both', v4R2, { mainnet: 1, testnet: 1 }, false],
  ['that has yet to send on either', v4R2, { mainnet: 0, testnet: 0 }, false],
  ['that may get real coins later', v4R2, { mainnet: null, testnet: 0 }, true],
  ['that has sent more on mainnet', v4R2, { mainnet: 2, testnet: 1 }, true],
  ['with an address for each network', v5R1, { mainnet: 0, testnet: 0 }, true],
])('test coins leave a wallet %s: never by a request that mainnet takes', async (name, version, sent, isSent) => {
  const { keys } = personOf(name, version);
  const { ton, now } = localnet.world;
  const walletOn = (network: string) => contractFromPublicKey(keys.publicKey, version, network === 'testnet');
  const fund = async (network: 'mainnet' | 'testnet') => {
    pay(ton[network], { to: walletOn(network).address, value: toNano('100') });
    await localnet.control.blocks({ count: 3, network });
  };
  for (const network of ['mainnet', 'testnet'] as const) {
    // `null` and 0 differ here: 0 still gets coins but sends nothing, while `null` leaves the
    // mainnet balance empty, which alone lets `post` go ahead at equal numbers.
    if (sent[network] !== null) await fund(network);
    for (let count = 0; count < (sent[network] ?? 0); count++) {
      sendFrom(ton[network], { wallet: walletOn(network), keys }, now());
      await localnet.control.blocks({ count: 2, network });
    }
  }

  const wallet = walletOn('testnet');
  const state = await openTransfers.prepareSigning(wallet, testnet);
  const all = { target: `${faucet}`, amount: 0n, amountAll: true, payload: null, stateInit: null, bounce: false };
  const signing = { ...state, timeout: transferTimeout(state.now), secretKey: keys.secretKey };
  const transfer = buildTransfer({ wallet, messages: [all] }, signing);
  const record = { fees: 0n, amount: 0n, address: faucet, body: null };
  const taken = Promise.withResolvers<void>();
  const request = { transfer, network: testnet, state, record, recipients: [faucet] };
  // Not awaited yet: the outcome depends on blocks that the test itself has to produce below.
  const posted = openTransfers.post({ ...request, onTaken: taken.resolve });
  // With 1 and 1 sent, both wallets are at number 1 and mainnet has coins, so it is refused. With
  // 2 and 1, mainnet is past the signed number. For `v5R1` no mainnet state is read at all.
  if (isSent) {
    await taken.promise;
    await localnet.control.blocks({ count: 2, network: 'testnet' });
    openTransfers.lookNow(wallet.address, testnet);
    expect(await posted).toMatchObject({ status: 'sent' });
  } else await expect(posted).rejects.toMatchObject({ reason: 'alsoOnMainnet' });

  if (sent.mainnet === null) {
    // Both wallets are still at number 0, so once mainnet has coins only the expiry can stop the
    // replay. The clock has to move past it first.
    localnet.world.advance(400);
    await fund('mainnet');
  }
  const repeat = () => ton.mainnet.send(externalMessage(walletOn('mainnet'), state.seqno, transfer.body));
  // The accepted replay in the other branch shows that the refusal was needed.
  if (isSent) expect(repeat).toThrow('not accepted');
  else expect(repeat).not.toThrow();
});
