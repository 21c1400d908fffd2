/*
 * Talks to a hardware wallet by way of one `exchange` function and turns its answers into
 * addresses, proofs and signed cells. The methods share one queue: an operation starts when the
 * one before it has settled, and `send` frames the command and strips the status word from the
 * answer. Where a signer is given, the device must first name the same public key for its path,
 * within the same turn. A signature is returned only if the device reports the hash computed here
 * and the signature verifies under the signer's key.
 */
import { concatBytes, equalBytes, utf8 } from '@/ton/bytes';
import { verify } from '@/ton/keys/sign';
import { contractFromPublicKey } from '@/ton/wallets/contractFromPublicKey';
import { createProofHash } from '@/tonconnect/proof';
import { dataRequest } from './dataRequest';
import { DeviceStatusError, LockedDeviceError, OtherDeviceError } from './errors';
import * as field from './fields';
import type { LedgerAddress, LedgerClient, LedgerSigner } from './LedgerClient.types';
import { orderOf, signedBody, transferRequest } from './transferRequest';

/** Class and instruction. */
type Instruction = readonly [number, number];

/** Answered by the device's system, whatever runs. */
const OPEN_APP = [0xb0, 0x01] as const;
const VERSION = [0xe0, 0x03] as const;
const PUBLIC_KEY = [0xe0, 0x05] as const;
const SIGN_TRANSFER = [0xe0, 0x06] as const;
const PROVE_ADDRESS = [0xe0, 0x08] as const;
const SIGN_DATA = [0xe0, 0x09] as const;
const SETTINGS = [0xe0, 0x0a] as const;

const ASKS_OWNER = 1;
const Chunk = { First: 3, Middle: 2, Last: 0 } as const;
const MAX_DATA = 255;
const MAX_PROOF_FIELD = 128;

const DONE = 0x9000;
/** Models differ. */
const LOCKED = [0x5515, 0x6982, 0x5303];

/** `exchange` sends one command and gives its answer, status word included. */
export function createLedgerClient(exchange: (command: Uint8Array) => Promise<Uint8Array>): LedgerClient {
  let last: Promise<unknown> = Promise.resolve();

  /** The device takes no command while it answers one, and any other between two chunks wipes their request. */
  function inTurn<Result>(operation: () => Promise<Result>): Promise<Result> {
    const result = last.then(operation);
    // Kept without its failure, so a rejected command doesn't reject those queued behind it. The
    // caller still gets the error through `result`.
    last = result.catch(() => {});
    return result;
  }

  async function send(instruction: Instruction, p1 = 0, p2 = 0, data: Uint8Array = new Uint8Array()) {
    // The count takes one byte, so more than 255 bytes of data raise here, before anything is
    // exchanged.
    const answer = await exchange(concatBytes(Uint8Array.of(...instruction, p1, p2), field.counted(data)));
    if (answer.length < 2) throw unreadable();
    const end = answer.length - 2;
    // Big-endian: 0x90 and 0x00 give 144 * 256 + 0 = 36864, which is `DONE`.
    const status = answer[end]! * 256 + answer[end + 1]!;
    if (LOCKED.includes(status)) throw new LockedDeviceError();
    if (status !== DONE) throw new DeviceStatusError(status);
    return answer.slice(0, end);
  }

  const ask = (...command: Parameters<typeof send>) => inTurn(() => send(...command));

  /** The owner is never asked to approve what only another device can sign. */
  const askSigner = ({ path, publicKey }: LedgerSigner, question: () => Promise<Uint8Array>) =>
    inTurn(async () => {
      // `send` and not `ask`: the turn is already held, so a queued command would wait for itself
      // forever. The same holds inside `question`.
      if (!equalBytes(await send(PUBLIC_KEY, 0, 0, field.path(path)), publicKey)) throw new OtherDeviceError();
      return question();
    });

  const askInChunks = (instruction: Instruction, signer: LedgerSigner, request: Uint8Array) =>
    askSigner(signer, async () => {
      await send(instruction, 0, Chunk.First, field.path(signer.path));
      let rest = request;
      // Strictly longer, so a full piece at the end isn't followed by an empty one: 600 bytes go
      // as 255, 255 and 90, and 255 go as the last chunk alone.
      for (; rest.length > MAX_DATA; rest = rest.subarray(MAX_DATA)) {
        await send(instruction, 0, Chunk.Middle, rest.subarray(0, MAX_DATA));
      }
      return send(instruction, 0, Chunk.Last, rest);
    });

  return {
    async isAppOpen() {
      const answer = await ask(OPEN_APP);
      const [format, length] = answer;
      // A name of three letters needs five bytes: format, length and text. Bytes behind the name
      // are ignored.
      if (format !== 1 || length === undefined || answer.length < 2 + length) throw unreadable();
      return utf8.decode(answer.subarray(2, 2 + length)) === 'TON';
    },

    async getVersion() {
      const answer = await ask(VERSION);
      if (answer.length < 3) throw unreadable();
      return answer.subarray(0, 3).join('.');
    },

    async getSettings() {
      const [bits] = await ask(SETTINGS);
      if (bits === undefined) throw unreadable();
      return { blindSigningEnabled: (bits & 1) !== 0, expertMode: (bits & 2) !== 0 };
    },

    // The silent command takes no test-only bit: the device would refuse it.
    getAddress: async (path, testOnly) => addressOf(await ask(PUBLIC_KEY, 0, 0, field.path(path)), testOnly),

    async validateAddress(signer, testOnly) {
      const show = () => send(PUBLIC_KEY, ASKS_OWNER, Number(testOnly), field.path(signer.path));
      return addressOf(await askSigner(signer, show), testOnly);
    },

    async getAddressProof(signer, request, testOnly) {
      const { timestamp, payload } = request;
      const domain = field.text(request.domain);
      const data = concatBytes(field.path(signer.path), field.counted(domain), field.uint(timestamp, 8), payload);
      // All of it goes in one command. A path of six elements takes 25 bytes, the domain's length
      // 1 and the time 8, which leaves 221 for domain and payload together.
      if (Math.max(domain.length, payload.length) > MAX_PROOF_FIELD || data.length > MAX_DATA) {
        throw new Error('The proof is too long for the device');
      }
      const hash = createProofHash(contractFromPublicKey(signer.publicKey).address, request.domain, timestamp, payload);
      const answer = await askSigner(signer, () => send(PROVE_ADDRESS, ASKS_OWNER, Number(testOnly), data));
      return { signature: signatureIn(answer, signer, hash), hash };
    },

    async signTransaction(signer, transfer) {
      // The order and the request are both built before the first command, so a value that doesn't
      // fit fails without the owner being asked.
      const order = orderOf(transfer);
      const answer = await askInChunks(SIGN_TRANSFER, signer, transferRequest(transfer));
      return signedBody(order, signatureIn(answer, signer, order.hash()));
    },

    async signData(signer, data) {
      const { request, cell, signed } = dataRequest(data);
      const answer = await askInChunks(SIGN_DATA, signer, request);
      // The device reports the cell's hash but signs `signed`, a 12-byte head with that hash
      // behind it, so the two are checked separately.
      return { signature: signatureIn(answer, signer, cell.hash(), signed), cell, timestamp: data.timestamp };
    },
  };
}

const unreadable = () => new Error("The device's answer can't be read");

function addressOf(publicKey: Uint8Array, testOnly: boolean): LedgerAddress {
  if (publicKey.length !== 32) throw unreadable();
  return { address: contractFromPublicKey(publicKey).address.toString({ testOnly, bounceable: false }), publicKey };
}

/** The answer is a signature and a hash, each behind its length. */
function signatureIn(answer: Uint8Array, { publicKey }: LedgerSigner, hash: Uint8Array, signed = hash): Uint8Array {
  // 1 + 64 + 1 + 32 = 98 bytes: the signature lies at 1 to 64, the hash from 66 on.
  if (answer.length !== 98 || answer[0] !== 64 || answer[65] !== 32) throw unreadable();
  if (!equalBytes(answer.subarray(66), hash)) throw new Error('The device has signed something else');
  const signature = answer.slice(1, 65);
  if (!verify(signed, signature, publicKey)) throw new Error("The signature is not this account's");
  return signature;
}
