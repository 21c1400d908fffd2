/*
 * Runs the app's own request calls against a local service, without a browser. The global `fetch`
 * is replaced by one that notes each body sent and passes the call on, so `isSigned` can check the
 * newest signature with Node's crypto instead of the app's. The first test checks what is signed
 * and who sees the request; the second, what the service refuses and with which status.
 */
import { createPublicKey, hash, verify } from 'node:crypto';
import { afterAll, afterEach, beforeAll, expect, test, vi } from 'vitest';
import { z } from 'zod';
import { postToService } from '@/core/service/serviceApi';
import { createWalletRequest, respondWalletRequest, signWalletRequest } from '@/screens/requests/data/signedCalls';
import { getWalletRequests } from '@/screens/requests/data/useWalletRequestsQuery';
import { toBase64, utf8 } from '@/ton/bytes';
import { sign } from '@/ton/keys/sign';
import { type Person, people } from '../localnet/people';
import { type Localnet, startLocalnet } from '../localnet/start';
import { fetchFrom } from '../src/testing/fetchFrom';

let localnet: Localnet;
/**
 * Grows over all the tests, so the newest entry is the one to look at. Requests without a body
 * aren't noted, and a list fetched in between doesn't move it.
 */
const bodies: { signature: string; timestamp: number }[] = [];

beforeAll(async () => {
  localnet = await startLocalnet({ port: 0, pace: 0 });
  // Made before the stub and under a local name, so the stub calls this one and not itself.
  const fetch = fetchFrom(localnet);
  vi.stubGlobal('fetch', (url: string, init?: RequestInit) => {
    if (init?.body) bodies.push(JSON.parse(init.body as string));
    return fetch(url, init);
  });
});
// The tests share one service; the reset keeps the requests of one out of the lists of the next.
afterEach(() => localnet.control.reset());
afterAll(async () => {
  await localnet.close();
});

const walletOf = ({ wallet, keys }: Person) => ({
  address: wallet.address.toString({ bounceable: false }),
  keys: { keyPair: keys },
});
const [alice, boris] = [walletOf(people.alice), walletOf(people.boris)];

const ask = () =>
  createWalletRequest({ keys: alice.keys, requester: alice.address, confirmant: boris.address, isTestnet: false });
/**
 * Declines as boris unless another wallet is given, and signs with the keys of the wallet it
 * names.
 */
const answer = (requestId: string, { keys, address } = boris) =>
  respondWalletRequest({ keys, requestId, walletAddress: address, status: 'declined', isTestnet: false });

function isSigned(text: string, { keys }: typeof alice): boolean {
  // A JWK holds an Ed25519 public key as base64url of its raw bytes, so no other wrapping is
  // needed.
  const x = Buffer.from(keys.keyPair.publicKey).toString('base64url');
  const key = createPublicKey({ format: 'jwk', key: { kty: 'OKP', crv: 'Ed25519', x } });
  // The signed message is the SHA-256 digest of the text, not the text. The algorithm is null
  // because Ed25519 does its own hashing.
  return verify(null, hash('sha256', text, 'buffer'), key, Buffer.from(bodies.at(-1)!.signature, 'base64'));
}

test('a question and its answer are signed over the digests of their texts', async () => {
  const { requestId } = await ask();
  // Compares the order of the fields too, as keys keep the order in which they were sent.
  expect(Object.keys(bodies.at(-1)!)).toEqual(['requestor', 'confirmant', 'signature', 'timestamp', 'network']);
  // The timestamp is taken from the body sent, so the check doesn't depend on the clock. Empty
  // parts keep their bars: leaving one out would change the digest.
  expect(
    isSigned(`WALLET_REQUEST_CREATE|${alice.address}|${boris.address}||300|${bodies.at(-1)!.timestamp}|`, alice),
  ).toBe(true);
  // The same request is incoming for the wallet that was asked, and must not show up as its
  // outgoing one.
  expect(await getWalletRequests(boris.address, false, 'pending-incoming')).toMatchObject([{ requestId }]);
  expect(await getWalletRequests(boris.address, false, 'pending-outgoing')).toEqual([]);

  expect(await answer(requestId)).toEqual({ request: { requestId } });
  expect(
    isSigned(`WALLET_REQUEST_RESPOND|${requestId}|${boris.address}|declined||${bodies.at(-1)!.timestamp}`, boris),
  ).toBe(true);
  expect(await getWalletRequests(alice.address, false)).toMatchObject([{ requestId, status: 'declined' }]);
  expect(await getWalletRequests(alice.address, true)).toEqual([]);
});

test('the service takes one answer, from the wallet that was asked, with nothing changed', async () => {
  const { requestId } = await ask();
  const timestamp = Math.floor(Date.now() / 1000);
  const textAt = (time: number) => `WALLET_REQUEST_RESPOND|${requestId}|${boris.address}|declined||${time}`;
  const text = textAt(timestamp);
  const body = { requestId, walletAddress: boris.address, status: 'declined', timestamp, network: 'mainnet' };
  // `changes` is spread last and replaces fields of a body that is otherwise valid, so each
  // refusal has one cause.
  const post = (changes: object) =>
    postToService(
      '/wallet-request/respond',
      { ...body, signature: signWalletRequest(text, boris.keys), ...changes },
      z.unknown(),
    );

  // In turn: a signature over the bare text instead of its digest, one by the wrong wallet, a
  // status changed after signing, and a time 400 seconds back that is signed correctly.
  for (const changes of [
    { signature: toBase64(sign(utf8.encode(text), boris.keys.keyPair.secretKey)) },
    { signature: signWalletRequest(text, alice.keys) },
    { status: 'confirmed' },
    { timestamp: timestamp - 400, signature: signWalletRequest(textAt(timestamp - 400), boris.keys) },
  ]) {
    await expect(post(changes)).rejects.toMatchObject({ status: 401 });
  }
  // Alice signs properly for her own address, so it is her not being asked that gives 403, not the
  // signature.
  await expect(answer(requestId, alice)).rejects.toMatchObject({ status: 403 });
  await expect(answer('unknown')).rejects.toMatchObject({ status: 404 });
  // The refusals above must not have used the request up: the unchanged body still goes through,
  // and the next answer meets 409.
  await post({});
  await expect(answer(requestId)).rejects.toMatchObject({ status: 409 });
});
