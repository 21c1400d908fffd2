// What a web app's server does with a wallet's signatures. It shares no code with the wallet but the cells.
import { createHash } from 'node:crypto';
import { domainToASCII } from 'node:url';
import { isDeepStrictEqual } from 'node:util';
import { crc32 } from 'node:zlib';
import { base58 } from '@scure/base';
import { z } from 'zod';
import { Address } from '@/ton/address';
import { beginCell } from '@/ton/cell/Builder';
import { Cell } from '@/ton/cell/Cell';
import { WalletContractV4 } from '@/ton/wallets/classic';
import { WalletContractV5R1 } from '@/ton/wallets/v5r1/WalletContractV5R1';
import { sampleWallets } from '../people';
import { isSignedBy } from '../signatures';

/** Seconds by which the time of a signature may differ from the server's. */
const FRESH = 15 * 60;

/** The server's own view. */
export interface Expected {
  /**
   * The host as in the page's origin, with the port unless it is the scheme's default.
   */
  domain: string;
  /** Unix seconds. */
  now: number;
}

export type Verdict = { ok: true } | { ok: false; reason: string };

function demand(condition: unknown, reason: string): asserts condition {
  if (!condition) throw new Error(reason);
}

/** A check throws its reason. */
const verdictOf =
  <Schema extends z.ZodType, More extends unknown[]>(
    schema: Schema,
    check: (given: z.output<Schema>, ...more: More) => void,
  ) =>
  (given: unknown, ...more: More): Verdict => {
    // Parsing happens inside the `try`, so input of a wrong shape ends in a refusal, just like a
    // failed check.
    try {
      check(schema.parse(given), ...more);
      return { ok: true };
    } catch (error) {
      return { ok: false, reason: error instanceof z.ZodError ? z.prettifyError(error) : (error as Error).message };
    }
  };

const bytes = z.base64().transform((text) => Buffer.from(text, 'base64'));
const cell = z.string().transform((text) => Cell.fromBase64(text));
const anyAddress = z.string().transform((text) => Address.parse(text));
const rawAddress = z
  .string()
  .regex(/^-?\d+:[\da-f]{64}$/)
  .pipe(anyAddress);

/**
 * Strings go in as their UTF-8 bytes, with nothing between the parts.
 */
const joined = (...parts: (string | Uint8Array)[]) => Buffer.concat(parts.map((part) => Buffer.from(part)));
const sha256 = (...parts: (string | Uint8Array)[]) =>
  createHash('sha256')
    .update(joined(...parts))
    .digest();
const PREFIX = Uint8Array.of(0xff, 0xff);

/**
 * Writes 8 bytes, big end first, and keeps the last `width`. So 5 in 4 bytes is 00 00 00 05, or 05
 * 00 00 00 when little, and -1 is ff ff ff ff. Higher bytes that do not fit are cut off, and a
 * fraction throws in `BigInt`.
 */
function integer(value: number, width: 4 | 8, order: 'big' | 'little'): Buffer {
  const buffer = Buffer.alloc(8);
  buffer.writeBigInt64BE(BigInt(value));
  const big = buffer.subarray(8 - width);
  return order === 'big' ? big : big.reverse();
}

function demandSignature(digest: Uint8Array, signature: Uint8Array, publicKey: Uint8Array, whose = 'The') {
  demand(isSignedBy(publicKey, digest, signature), `${whose} signature is wrong`);
}

/**
 * What is signed is not the bare hash of the cell but a digest with a fixed text before it, so a
 * signature made for a proof or for data does not fit here.
 */
const safeDigest = (signed: Cell) => sha256(PREFIX, 'ton-safe-sign-magic', signed.hash());
const bytesCell = (content: string | Uint8Array) => beginCell().storeBytes(joined(content)).endCell();

function demandOurs(domain: string, time: number, expected: Expected) {
  demand(domain === expected.domain, `It is signed for ${domain}`);
  // Counts in both directions: 900 seconds early or late passes, 901 does not.
  demand(Math.abs(time - expected.now) <= FRESH, 'It is not fresh');
}

const connected = z.object({ address: rawAddress, walletStateInit: cell, publicKey: z.string() });

/** Where the key begins in the data of each contract that the server knows. */
const keyOffsets = [
  { code: sampleWallets.v4R2.wallet.init.code, bits: 64 },
  { code: sampleWallets.v5R1.wallet.init.code, bits: 65 },
];

/** The key that an address stands for: its state init holds it. */
function keyOf({ address, walletStateInit, publicKey }: z.output<typeof connected>): Uint8Array {
  // An address is the hash of its state init, so this binds the code and data below to the
  // address. Without it anyone could present their own key under another's address.
  demand(Buffer.from(walletStateInit.hash()).equals(address.hash), "The state init is not this address's");
  // Either is undefined if the state init has fewer references; the checks below refuse that.
  const [code, data] = walletStateInit.refs;
  const layout = keyOffsets.find((one) => code && one.code.equals(code));
  demand(layout && data, 'The contract is no wallet');
  // In v4R2 two numbers of 32 bits, the seqno and the wallet id, stand before the key, which makes
  // 64. In v5R1 a flag of one bit precedes them, hence 65.
  const key = data.beginParse().skip(layout.bits).loadBytes(32);
  // Compared as text, so the key has to come in lower-case hex.
  demand(Buffer.from(key).toString('hex') === publicKey, "The public key is not the contract's");
  return key;
}

const proved = z.object({
  timestamp: z.int(),
  domain: z.object({ lengthBytes: z.int(), value: z.string() }),
  payload: z.string(),
});
type ExpectedProof = Expected & { payloads: string[] };

function proofDigest(
  owner: Uint8Array,
  { timestamp, domain, payload }: z.output<typeof proved>,
  expected: ExpectedProof,
) {
  demand(expected.payloads.includes(payload), 'The payload is not ours');
  // Counts bytes, not letters: "é" has length 2.
  demand(domain.lengthBytes === Buffer.byteLength(domain.value), "The domain's length is wrong");
  demandOurs(domain.value, timestamp, expected);
  // The order and widths must match what the wallet hashed. The length and the time go little end
  // first, unlike the workchain in a TON `owner`.
  const message = sha256(
    'ton-proof-item-v2/',
    owner,
    integer(domain.lengthBytes, 4, 'little'),
    domain.value,
    integer(timestamp, 8, 'little'),
    payload,
  );
  return sha256(PREFIX, 'ton-connect', message);
}

/** Takes `{account, proof}`: the reply item "ton_addr", and the `proof` of "ton_proof". */
export const verifyProof = verdictOf(
  z.object({ account: connected, proof: proved.extend({ signature: bytes }) }),
  ({ account, proof }, expected: ExpectedProof) => {
    // 36 bytes: the workchain in 4, then the hash in 32. For Solana the owner is the decoded
    // address alone.
    const owner = joined(integer(account.address.workChain, 4, 'big'), account.address.hash);
    demandSignature(proofDigest(owner, proof, expected), proof.signature, keyOf(account));
  },
);

const base58Bytes = z.string().transform((text) => base58.decode(text));

/** Takes `{address, proof}`: a Solana address, which is its key, and the `proof` of "solana_proof". */
export const verifySolanaProof = verdictOf(
  z.object({ address: base58Bytes, proof: proved.extend({ signature: base58Bytes }) }),
  ({ address, proof }, expected: ExpectedProof) =>
    demandSignature(proofDigest(address, proof, expected), proof.signature, address),
);

/**
 * Parsing drops fields that are not named here, so the comparison with the request uses the
 * payload as it came, before this.
 */
const signable = z.discriminatedUnion('type', [
  z.object({ type: z.literal('text'), text: z.string() }),
  z.object({ type: z.literal('binary'), bytes }),
  z.object({ type: z.literal('cell'), schema: z.string(), cell }),
]);

/**
 * Labels in reverse, each ended by a zero byte: "app.example.com" becomes "com\0example\0app\0". A
 * label with letters beyond ASCII is first turned into its "xn--" form.
 */
const dnsName = (domain: string) =>
  domain
    .split('.')
    .map((label) => `${/^[ -~]*$/.test(label) ? label : domainToASCII(label)}\0`)
    .reverse()
    .join('');

/**
 * Gives the 32 bytes that the wallet signs. A cell payload is signed by the hash of a cell built
 * around it, text and binary by SHA-256 over a run of bytes. Both hold the address, the domain and
 * the time, so none of these can be swapped afterwards.
 */
function dataDigest(payload: z.output<typeof signable>, address: Address, domain: string, timestamp: number) {
  if (payload.type === 'cell') {
    // The schema enters only as its CRC-32; the payload's own cell goes in as a reference.
    const head = beginCell().storeUint(0x75569022, 32).storeUint(crc32(payload.schema), 32).storeUint(timestamp, 64);
    return head
      .storeAddress(address)
      .storeRef(bytesCell(dnsName(domain)))
      .storeRef(payload.cell)
      .endCell()
      .hash();
  }
  // Puts the length in bytes first: "abc" becomes 00 00 00 03 61 62 63. So the end of the domain
  // cannot be taken for something else.
  const counted = (content: string | Uint8Array) => joined(integer(Buffer.byteLength(content), 4, 'big'), content);
  // "txt" and "bin" keep a text apart from binary data with the same bytes.
  return sha256(
    PREFIX,
    'ton-connect/sign-data/',
    integer(address.workChain, 4, 'big'),
    address.hash,
    counted(domain),
    integer(timestamp, 8, 'big'),
    payload.type === 'text' ? joined('txt', counted(payload.text)) : joined('bin', counted(payload.bytes)),
  );
}

/** Takes `{account, asked, result}`: the reply item "ton_addr", the payload of the request, and the answer's result. */
export const verifyData = verdictOf(
  z.object({
    account: connected,
    asked: z.unknown(),
    result: z.object({
      signature: bytes,
      address: rawAddress,
      timestamp: z.int(),
      domain: z.string(),
      payload: z.unknown(),
    }),
  }),
  ({ account, asked, result: { signature, address, timestamp, domain, payload } }, expected: Expected) => {
    // Compares content, not the order of keys, and includes fields that the digest does not cover.
    demand(isDeepStrictEqual(payload, asked), 'The payload came back changed');
    demand(address.equals(account.address), 'Another wallet signed');
    demandOurs(domain, timestamp, expected);
    // The digest uses the address and time from the result, which were checked just above, while
    // the key comes from the account's state init.
    demandSignature(dataDigest(signable.parse(payload), address, domain, timestamp), signature, keyOf(account));
  },
);

const described = z.object({ address: anyAddress, walletType: z.string(), walletConfig: z.string() });

/** The key in a wallet's configuration text, if the contract of that type and key has the address. */
function keyInConfig({ address, walletType, walletConfig }: z.output<typeof described>, isTestnet: boolean) {
  // "pk=" counts only at the start or after a comma, with exactly 64 lower-case hex digits.
  // Without a match the key has no bytes and the next check refuses it.
  const publicKey = Buffer.from(/(?:^|,)pk=([\da-f]{64})(?:,|$)/.exec(walletConfig)?.[1] ?? '', 'hex');
  demand(publicKey.length === 32, 'The configuration has no key');
  const owner = { workchain: address.workChain, publicKey };
  // Builds the contracts that this key would have and compares addresses, so a key written into
  // the text is believed only if the address follows from it. For v5 the network is part of the
  // address: -239 is mainnet, -3 testnet. An unknown type finds no contract and is refused.
  const contracts = new Map<string, { address: Address }>([
    ['org.ton.wallets.v4', WalletContractV4.create(owner)],
    [
      'org.ton.wallets.v5',
      WalletContractV5R1.create({ ...owner, walletId: { networkGlobalId: isTestnet ? -3 : -239 } }),
    ],
  ]);
  demand(contracts.get(walletType)?.address.equals(address), "The configuration is not this address's");
  return publicKey;
}

/** Takes the body of an answer to the older connect service. */
export const verifyConnectAnswer = verdictOf(
  described.extend({
    key: z.string(),
    appPublicKey: bytes,
    walletSig: bytes,
    endpoint: z.string(),
    testnet: z.boolean(),
  }),
  (answer) => {
    // The order of the fields is part of what was signed. The leading 0 sets this message apart
    // from those in `verifyDomain`, which begin with 1.
    const signed = beginCell()
      .storeCoins(0)
      .storeBytes(Buffer.from(answer.key, 'base64'))
      .storeAddress(answer.address)
      .storeBit(true)
      .storeRef(bytesCell(answer.endpoint))
      .storeRef(bytesCell(answer.appPublicKey));
    demandSignature(safeDigest(signed.endCell()), answer.walletSig, keyInConfig(answer, answer.testnet));
  },
);

const pageConfig = described.extend({
  network: z.enum(['mainnet', 'testnet']),
  publicKey: bytes,
  signature: bytes,
  time: z.int(),
  subkey: z.object({ domain: z.string(), publicKey: bytes, time: z.int(), signature: bytes }),
});

/** Takes `{config}`, as a page finds it in "quillon-x". */
export const verifyDomain = verdictOf(z.object({ config: pageConfig }), ({ config }, expected: Expected) => {
  const { address, subkey } = config;
  const walletKey = keyInConfig(config, config.network === 'testnet');
  demand(walletKey.equals(config.publicKey), "The public key is not the contract's");
  // Only the time of the page's own signature must be fresh; the certificate's time just goes into
  // its digest.
  demandOurs(subkey.domain, config.time, expected);
  const domain = bytesCell(subkey.domain);
  // Two signatures form a chain: the wallet's key signs the subkey together with the domain and
  // address, and the subkey signs the current time for the same domain and address. The first must
  // hold before the second means anything.
  const certificate = beginCell()
    .storeCoins(1)
    .storeBytes(subkey.publicKey)
    .storeUint(subkey.time, 32)
    .storeAddress(address);
  demandSignature(safeDigest(certificate.storeRef(domain).endCell()), subkey.signature, walletKey, "The certificate's");
  const fresh = beginCell().storeCoins(1).storeAddress(address).storeUint(config.time, 32).storeRef(domain);
  demandSignature(safeDigest(fresh.endCell()), config.signature, subkey.publicKey, "The domain's");
});

/** Takes `{publicKey, textCell, payloadCell, result}`, all in Base64: a page's "sign" and its result. */
export const verifySign = verdictOf(
  z.object({ publicKey: bytes, textCell: cell, payloadCell: cell, result: cell }),
  ({ publicKey, textCell, payloadCell, result }) => {
    const signed = beginCell().storeRef(textCell).storeRef(payloadCell).endCell();
    // The signature is the first 64 bytes of the result's cell.
    demandSignature(safeDigest(signed), result.beginParse().loadBytes(64), publicKey);
  },
);
