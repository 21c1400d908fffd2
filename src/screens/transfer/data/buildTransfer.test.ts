/*
 * Signs a first transfer for one wallet, lets it expire on a local chain, and posts the same body
 * to an older wallet version of the same key. The chain has to turn it down, although the older
 * wallet is funded and has sent nothing yet.
 */
import { sha256 } from '@noble/hashes/sha2.js';
import { expect, test } from 'vitest';
import { utf8 } from '@/ton/bytes';
import { toNano } from '@/ton/coins';
import { keyPairFromSeed } from '@/ton/keys/sign';
import { WalletContractV3R2, WalletContractV4 } from '@/ton/wallets/classic';
import { people } from '../../../../localnet/people';
import { startLocalnet } from '../../../../localnet/start';
import { NotAccepted } from '../../../../localnet/ton/chain';
import { buildTransfer, externalMessage } from './buildTransfer';

test("a wallet's first payment can't be used later to burn what lies on an older wallet of its key", async () => {
  const localnet = await startLocalnet({ port: 0, seeded: false, pace: 0 });
  const chain = localnet.world.ton.mainnet;
  const { publicKey, secretKey } = keyPairFromSeed(sha256(utf8.encode('an old phrase')));
  const [wallet, older] = [WalletContractV4, WalletContractV3R2].map((Version) =>
    Version.create({ workchain: 0, publicKey }),
  );
  await localnet.control.fund({ address: `${older!.address}`, amount: `${toNano('100')}` });
  await localnet.control.blocks({ count: 3 });

  const target = `${people.alice.wallet.address}`;
  const messages = [{ target, amount: 1n, amountAll: false, payload: null, stateInit: null }];
  // Seqno 0 fits the older wallet as well, so the seqno can't be what keeps it from taking this
  // body.
  const { body } = buildTransfer(
    { wallet: wallet!, messages },
    { seqno: 0, timeout: localnet.world.now() + 300, secretKey },
  );
  // One second past the timeout of 300, so only the expiry written into the body has changed its
  // standing.
  localnet.world.advance(301);
  await localnet.control.blocks({ count: 1 });
  // The older one would take it, fail and pay for that, as often as anybody posts it.
  expect(() => chain.send(externalMessage(older!, 0, body))).toThrow(NotAccepted);
  await localnet.close();
});
