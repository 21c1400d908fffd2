/*
 * Runs the Ledger client against a scripted device and compares its commands, byte for byte, with
 * recorded ones. `answering` gives the client a link that returns prepared answers in order and
 * logs what was sent, and the tests check the log as well as the results. An operation that needs
 * the signer's key asks for it first, so its script begins with `HAS_KEY`. The signatures and
 * hashes belong to exactly these inputs: changing a path, an amount or a timestamp here makes the
 * recorded answers unusable.
 */
import { describe, expect, test } from 'vitest';
import { Address } from '@/ton/address';
import { fromHex, toHex, utf8 } from '@/ton/bytes';
import { beginCell } from '@/ton/cell/Builder';
import { Cell } from '@/ton/cell/Cell';
import { commentBody } from '@/ton/comment';
import { createLedgerClient } from './createLedgerClient';
import { DeviceStatusError, LockedDeviceError, OtherDeviceError } from './errors';
import type { LedgerClient, LedgerTransfer } from './LedgerClient.types';
import { pathFromAccountNumber } from './path';
import type { LedgerOrderPayload } from './payload';
import { isBlind } from './transferRequest';

// The bytes are recorded ones, of version 2.8.1 with a public test phrase.
const KEY = '9aff66dcc01b79787f6038c8070b8f7b9f27e381297c846a59f743bb075ed61c';
/**
 * A count of 6, then six elements of four bytes, each with the top bit set because it is hardened:
 * 44, 607 and four zeros. `8000025f` is 0x80000000 + 607. With the count that makes 25 bytes, the
 * `19` before the path in the commands.
 */
const PATH = '068000002c8000025f80000000800000008000000080000000';
const path = pathFromAccountNumber(0, false);
const signer = { path, publicKey: fromHex(KEY) };
const zero = new Address(0, new Uint8Array(32));

/** A client whose device gives these answers in turn, and the commands that it has sent. */
function answering(...answers: string[]) {
  const sent: string[] = [];
  // `push` returns the new length, so less 1 it is the index of this command: the first gets
  // `answers[0]`. The command is logged before its answer is looked up, so `sent` also shows one
  // for which no answer was prepared.
  const client = createLedgerClient(async (command) => fromHex(answers[sent.push(toHex(command)) - 1]!));
  return { client, sent };
}

/** The device is first asked whether it has the key. */
const ASKS_KEY = `e005000019${PATH}`;
/**
 * The 32 bytes of the public key, then the status word `9000` for success, which ends every
 * successful answer.
 */
const HAS_KEY = `${KEY}9000`;

/**
 * Each part follows its length in one byte: `40` for the 64 bytes of the signature, `20` for the
 * 32 bytes of the hash.
 */
const signedAnswer = (signature: string, hash: string) => `40${signature}20${hash}9000`;

/**
 * These values can be found again in the commands below: the timeout as `64810100`, and the amount
 * as `0405f5e100`, which is its length of 4 bytes and then 0x05f5e100.
 */
const plain: LedgerTransfer = {
  to: zero,
  amount: 100000000n,
  seqno: 0,
  timeout: 1686176000,
  bounce: true,
  sendMode: 1,
};
/**
 * `satisfies` checks the object but leaves it the type of this one payload, so the spreads below
 * can replace its fields without meeting the other members of the union.
 */
const tokens = {
  type: 'jetton-transfer',
  queryId: null,
  amount: 100n,
  destination: zero,
  responseDestination: zero,
  customPayload: null,
  forwardAmount: 1n,
  forwardPayload: null,
  knownJetton: null,
} satisfies LedgerOrderPayload;
/**
 * The five flags of a state: no split depth, not special, code, data, no library. The two that are
 * set call for exactly two references.
 */
const stateInit = beginCell().storeUint(0b00110, 5).storeRef(Cell.EMPTY).storeRef(Cell.EMPTY).endCell();

/**
 * `chunks` holds the commands that follow the one with the path. The fifth byte is the length of
 * the data, at most 255, so the 275 bytes of the last case are sent as `ff` and `14`, 255 and 20.
 * The fourth byte is `03` with the path, `02` where another chunk follows and `00` in the last
 * one.
 */
const transfers: { name: string; transfer: LedgerTransfer; chunks: string[]; signature: string; hash: string }[] = [
  {
    name: 'no body',
    transfer: plain,
    chunks: [
      'e0060000340000000000648101000405f5e1000000000000000000000000000000000000000000000000000000000000000000000101000000',
    ],
    signature:
      'da061a752baa47d9b3988f5a7b53fee89800874c30dff90017a66cccd4a06fb73c2ccc44593174abaadaeb9f9c6cd7d9109d75cf6953ccd77f7c9dfca218500e',
    hash: 'c87da7ec4e2cc9043150b0786ff5e328ab4dbf42c83b1d9bc592837578848694',
  },
  {
    name: 'a comment',
    transfer: { ...plain, payload: { type: 'comment', text: 'test' } },
    chunks: [
      'e0060000600000000000648101000405f5e100000000000000000000000000000000000000000000000000000000000000000000010100010000f9b941877628a233a719e129140e93df1eeb5a65aeea5fbd16fb0b9af4004c940100000000000474657374',
    ],
    signature:
      'd5af127cc7a99b442df81bbd04ecbea3a77846b8e74886b073fb382b92c1eb123a998a528790c9f036b7799b461d5e30872d197069f1b58f42becdc8bfbd7a0b',
    hash: '9fc1d45c326a2b3763fe0b0c721b03ef6c491c257e85e46c50b3f86b95f7254c',
  },
  {
    name: 'tokens',
    transfer: { ...plain, payload: tokens },
    chunks: [
      'e0060000a50000000000648101000405f5e1000000000000000000000000000000000000000000000000000000000000000000000101000100006b0124706f1c7a59ab9613ee85518cc75d37e88bc1671b5ea6bfa615c454d1f90100000001004900016400000000000000000000000000000000000000000000000000000000000000000000000000000000000000000000000000000000000000000000000000000000000000010100',
    ],
    signature:
      'e9c24dd75c80c61a4179efe64ce17bbd9be23168a088d71644a69ede342177424bba04e9f408b973002bf488679bfb980c353eb3517e9716c0b55741ac5cf20e',
    hash: '6716c931427ff6c4661e399212963ba5e0ab37ee4a5e2dd0c5b866b60ef46cf9',
  },
  {
    name: 'an empty cell, blind',
    transfer: { ...plain, payload: { type: 'unsafe', message: Cell.EMPTY } },
    chunks: [
      'e0060000560000000000648101000405f5e10000000000000000000000000000000000000000000000000000000000000000000001010001000096a296d224f285c67bee93c30f8a309157f0daa35dc5b87e410b78630a09cfc700',
    ],
    signature:
      '5acb05b8ef8eda064b371574dbd95886d381a2acd339ce678bdc055dc72c539c4ebbc899219e1ae9f75adaaab037c538a9f8f198302a5332d2ab140a9e17fd03',
    hash: '3a8c34589a8b251b24a816fdda3526b5f0e35754b8d6520110cbd4f6e4e933a8',
  },
  {
    name: 'every field, in two chunks',
    transfer: {
      ...plain,
      seqno: 5,
      sendMode: 3,
      stateInit,
      payload: { ...tokens, queryId: 7n, customPayload: Cell.EMPTY, forwardPayload: commentBody('test') },
    },
    chunks: [
      'e0060002ff0000000005648101000405f5e1000000000000000000000000000000000000000000000000000000000000000000000103010001ad31eb762e688fc1ba21575d4359b0f9c48738af653e166a233300bdc6b29ae9010001d1cdf66b82047e974d20ebc2f95a62b0aef83a2d9b26b0f495fa7fdd9e452d7b01000000010095010000000000000007016400000000000000000000000000000000000000000000000000000000000000000000000000000000000000000000000000000000000000000000000000000000000001000096a296d224f285c67bee93c30f8a309157f0daa35dc5b87e410b78630a09cfc70101010000f9b941877628a233a719e129',
      'e006000014140e93df1eeb5a65aeea5fbd16fb0b9af4004c94',
    ],
    signature:
      'a1a36a25ed4314702b32e497027a28f46f8de9e21f1bf9ac0d6907d386fa62768097ef5c866f5558b4f887c5bb1a42929da60e277586ea1bc7c82b6dadb96a0d',
    hash: '7073e22c9e8a9af4cb02e7fa29ed2c509ec40e204efa10fda944dd93e0f7a5a3',
  },
];

test.each(transfers)('a transfer with $name', async ({ transfer, chunks, signature, hash }) => {
  // The path and each chunk but the last are answered with a bare `9000`, which makes as many of
  // these as there are chunks. The last chunk brings the signature.
  const { client, sent } = answering(HAS_KEY, ...chunks.map(() => '9000'), signedAnswer(signature, hash));
  const body = (await client.signTransaction(signer, transfer)).beginParse();
  expect(sent).toEqual([ASKS_KEY, `e006000319${PATH}`, ...chunks]);
  // The signature comes first in the body. What remains after it is the signed part, so its hash
  // has to be the one that the device reported.
  expect(toHex(body.loadBytes(64))).toBe(signature);
  expect(toHex(body.asCell().hash())).toBe(hash);
});

test('the small commands', async () => {
  // Names and versions follow their length: `03544f4e` is "TON" and `05322e382e31` is "2.8.1".
  // BOLOS is the device's own system, which answers the same command while no app is open. In the
  // third answer the version is three plain bytes, and in the fourth the lowest bit stands for
  // blind signing.
  const { client, sent } = answering(
    '0103544f4e05322e382e3101009000',
    `0105${toHex(utf8.encode('BOLOS'))}0131009000`,
    '0208019000',
    '019000',
    HAS_KEY,
  );
  // The elements are awaited from left to right, so the first call gets the answer of the TON app.
  expect([await client.isAppOpen(), await client.isAppOpen()]).toEqual([true, false]);
  expect(await client.getVersion()).toBe('2.8.1');
  expect(await client.getSettings()).toEqual({ blindSigningEnabled: true, expertMode: false });
  expect(await client.getAddress(path, false)).toEqual({
    address: 'UQDWey_FGPhd3phmerdVXi-zUIujfyO4-29y_VT1yD0meY1n',
    publicKey: signer.publicKey,
  });
  expect(sent).toEqual(['b001000000', 'b001000000', 'e003000000', 'e00a000000', ASKS_KEY]);
});

test('on testnet only the command that shows the address has the test-only bit', async () => {
  const answer = '588d24f2ea900e05219e013de8b216c076561bf24d6bae647fc679c4fea026019000';
  const { client, sent } = answering(answer, answer, answer);
  const testnetPath = pathFromAccountNumber(0, true);
  // The answer holds nothing but the key, so the client works out the friendly address, with its
  // test-only mark, by itself.
  const silent = await client.getAddress(testnetPath, true);
  expect(silent.address).toBe('0QAgp_cK83yEIVYKbQNQ-k1snFqCCfELb7PT2hbbGvRBbCOH');
  expect(await client.validateAddress({ path: testnetPath, publicKey: silent.publicKey }, true)).toEqual(silent);
  const testPath = '068000002c8000025f80000002800000008000000080000000';
  // `validateAddress` sends two commands: the silent question for the key, then the one that shows
  // the address. Only the latter has `0101` in its third and fourth bytes, where the others have
  // `0000`.
  expect(sent).toEqual([`e005000019${testPath}`, `e005000019${testPath}`, `e005010119${testPath}`]);
});

const proof = { domain: 'example.com', timestamp: 123, payload: utf8.encode('test') };
const PROOF_ANSWER =
  '4031856db46a42eecb0916771abcc8648edac79908a207bec23f7f8676f06aab6e94dfcee7c0117da8140bd5eda00afb2b028cc4d5576e4c28a9e889e0787495022063545677bf6355de3dcd233c72a91a9648f702936eeacdd0abb39e163530eaed9000';

test('an address proof', async () => {
  const { client, sent } = answering(HAS_KEY, PROOF_ANSWER);
  const { signature, hash } = await client.getAddressProof(signer, proof, false);
  // After the path come the length of the domain, `0b` for 11, its letters, the timestamp 123 as
  // eight bytes that end in `7b`, and the payload. The payload has no length of its own, as it
  // runs to the end of the data.
  expect(sent).toEqual([
    ASKS_KEY,
    'e008010031068000002c8000025f800000008000000080000000800000000b6578616d706c652e636f6d000000000000007b74657374',
  ]);
  expect(signedAnswer(toHex(signature), toHex(hash))).toBe(PROOF_ANSWER);
});

const data = {
  type: 'app-data',
  timestamp: 1686176000,
  address: zero,
  domain: 'test.ton',
  data: Cell.EMPTY,
  ext: Cell.EMPTY,
} as const;
const DATA_ANSWER =
  '409dec7be5213ba8a62165dd59d7f23b991ba0b60d3194915f4a4b88ef64044d09e6d32f90d2303f9331bdbc002ad66a1217c796c5b2217955be2f423010261a0320480f8e2ccdce52b48f7a95c335a0babb8800d4e75d0b991bdae904cc370b74bf9000';

test('application data', async () => {
  const { client, sent } = answering(HAS_KEY, '9000', DATA_ANSWER);
  const { signature, cell } = await client.signData(signer, data);
  // The timestamp takes eight bytes here, not four as in a transfer. Address, domain and `ext`
  // each follow an `01` that says they are there, and the domain also its length, `08`. The cells
  // are sent as a depth of two bytes and a hash, not as their contents.
  expect(sent).toEqual([
    ASKS_KEY,
    `e009000319${PATH}`,
    'e00900007d54b585350000000064810100010000000000000000000000000000000000000000000000000000000000000000000108746573742e746f6e000096a296d224f285c67bee93c30f8a309157f0daa35dc5b87e410b78630a09cfc701000096a296d224f285c67bee93c30f8a309157f0daa35dc5b87e410b78630a09cfc7',
  ]);
  // The client builds the cell itself, so this also proves that it built the same one as the
  // device signed.
  expect(signedAnswer(toHex(signature), toHex(cell.hash()))).toBe(DATA_ANSWER);
});

describe('refuses', () => {
  const [first, second] = transfers;
  const good = signedAnswer(first!.signature, first!.hash);

  // Each case gets past the checks that stop the ones before it. Without its first byte the answer
  // no longer fits its lengths, and a single byte can't hold a status word. The third answer is
  // whole, but its hash isn't that of the body built here. In the last one the hash fits, so only
  // verifying the signature against the signer's key finds the mistake.
  test.each([
    ['an answer that is too short', good.slice(2), /can't be read/],
    ['an answer without a status word', '90', /can't be read/],
    ['a signature of another transfer', signedAnswer(second!.signature, second!.hash), /something else/],
    ['the right hash beside a wrong signature', signedAnswer(second!.signature, first!.hash), /not this account/],
  ])('%s', async (_, answer, error) => {
    await expect(answering(HAS_KEY, '9000', answer).client.signTransaction(signer, plain)).rejects.toThrow(error);
  });

  test('to ask a device that lacks the key', async () => {
    const other = { path, publicKey: fromHex('03ce242f68a6c5c7e1b5a0c445064aeb07c3e80b87ed7ca72959c332f6697e04') };
    const { client, sent } = answering(HAS_KEY, HAS_KEY, HAS_KEY, HAS_KEY);
    // All four operations start while the array is built. The client runs them one after the
    // other, so each takes one of the four prepared answers.
    for (const question of [
      client.signTransaction(other, plain),
      client.signData(other, data),
      client.getAddressProof(other, proof, false),
      client.validateAddress(other, false),
    ]) {
      await expect(question).rejects.toThrow(OtherDeviceError);
    }
    // Nothing followed the question for the key, so the owner was never asked to confirm anything.
    expect(sent).toEqual(Array(4).fill(ASKS_KEY));
  });

  // The requests are checked before the first command, even before the question for the key. Path
  // elements are passed without the top bit, which is set on sending, so an account number has to
  // stay below 2 ** 31.
  test.each<[string, (client: LedgerClient) => Promise<unknown>]>([
    ['a short path', (client) => client.getAddress([44, 607, 0], false)],
    ["another coin's path", (client) => client.getAddress([44, 60, 0, 0, 0, 0], false)],
    ['a hardened element', (client) => client.getAddress(pathFromAccountNumber(2 ** 31, false), false)],
    ['a negative amount', (client) => client.signTransaction(signer, { ...plain, amount: -1n })],
    ['an unknown workchain', (client) => client.signTransaction(signer, { ...plain, to: new Address(1, zero.hash) })],
    ['a long proof', (client) => client.getAddressProof(signer, { ...proof, payload: new Uint8Array(129) }, false)],
    ['a domain that is not printable', (client) => client.signData(signer, { ...data, domain: 'тест.ton' })],
    ['a long domain', (client) => client.signData(signer, { ...data, domain: 'a'.repeat(127) })],
  ])('to send %s', async (_, operation) => {
    // No answers are prepared, as no command may be sent.
    const { client, sent } = answering();
    await expect(operation(client)).rejects.toThrow();
    expect(sent).toEqual([]);
  });
});

// Three status words count as a locked device. Any other failure keeps its number: 0x6985 is
// 27013.
test.each([
  ['5515', new LockedDeviceError()],
  ['6982', new LockedDeviceError()],
  ['5303', new LockedDeviceError()],
  ['6985', new DeviceStatusError(27013)],
])('status %s', async (word, error) => {
  await expect(answering(word).client.getVersion()).rejects.toEqual(error);
});

test('nothing gets between the chunks of a request, and a failure holds up nobody', async () => {
  // Both operations start at once. The first takes three answers: the key, `9000` for the path,
  // and `6985`, a refusal, for its only chunk. The fourth is left for the version, which would get
  // a wrong one if its command slipped in between.
  const { client, sent } = answering(HAS_KEY, '9000', '6985', '0208019000');
  const [signing, version] = await Promise.allSettled([client.signTransaction(signer, plain), client.getVersion()]);
  expect([signing.status, version]).toEqual(['rejected', { status: 'fulfilled', value: '2.8.1' }]);
  // The first two bytes tell the commands apart: key, path, chunk, and the version last.
  expect(sent.map((command) => command.slice(0, 4))).toEqual(['e005', 'e006', 'e006', 'e003']);
});

test('a comment that the device cannot show is blind', () => {
  // The limits from both sides: 120 characters pass and 121 don't, and the blank and "~" are the
  // first and last printable characters of ASCII. Letters beyond ASCII and line breaks, even one
  // at the end, make a comment blind.
  const texts = ['a'.repeat(120), ' ~', 'a'.repeat(121), 'привет', 'café', 'two\nlines', 'ends\n'];
  expect(texts.map((text) => isBlind({ type: 'comment', text }))).toEqual([false, false, true, true, true, true, true]);
  // A transfer without a payload isn't blind, nor is one of tokens whose forwarded comment is in
  // Cyrillic, though the same text as a plain comment is.
  expect([null, { ...tokens, forwardPayload: commentBody('привет') }].map(isBlind)).toEqual([false, false]);
});
