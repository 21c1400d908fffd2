import { hsalsa, xsalsa20poly1305 } from '@noble/ciphers/salsa.js';
import { x25519 } from '@noble/curves/ed25519.js';
import { randomBytes } from '@noble/hashes/utils.js';
import { concatBytes, fromBase64, fromHex, toBase64, toHex, utf8 } from '@/ton/bytes';

/** X25519 keys, each as 64 hex digits. */
export interface SessionKeyPair {
  publicKey: string;
  secretKey: string;
}

const NONCE = 24;

/**
 * The wallet's side of a session with a web app: NaCl's public-key box. Agreeing on a key costs as much as fifty boxes and
 * is done once for each peer, so keep the object for as long as its session talks.
 */
export class SessionCrypto {
  /** The wallet's client id at the bridge. */
  readonly sessionId: string;
  // Private to the engine, so that no logged record shows them.
  readonly #secretKey: string;
  readonly #sharedKeys = new Map<string, Uint8Array>();

  /** With fresh keys, unless some are given. */
  constructor({ publicKey, secretKey }: SessionKeyPair = freshKeyPair()) {
    this.sessionId = publicKey;
    this.#secretKey = secretKey;
  }

  /** For storing the session. */
  keyPair(): SessionKeyPair {
    return { publicKey: this.sessionId, secretKey: this.#secretKey };
  }

  /** Nonce and box in Base64, as the bridge carries them. `peerId` is the other side's public key in hex. */
  encrypt(text: string, peerId: string): string {
    const nonce = randomBytes(NONCE);
    return toBase64(concatBytes(nonce, xsalsa20poly1305(this.#keyFor(peerId), nonce).encrypt(utf8.encode(text))));
  }

  /** Throws for whatever that peer has not sealed for this session. */
  decrypt(message: string, peerId: string): string {
    const bytes = fromBase64(message);
    const cipher = xsalsa20poly1305(this.#keyFor(peerId), bytes.subarray(0, NONCE));
    return utf8.decode(cipher.decrypt(bytes.subarray(NONCE)));
  }

  #keyFor(peerId: string): Uint8Array {
    if (!this.#sharedKeys.has(peerId)) this.#sharedKeys.set(peerId, agreeOnKey(this.#secretKey, peerId));
    return this.#sharedKeys.get(peerId)!;
  }
}

function freshKeyPair(): SessionKeyPair {
  const secretKey = randomBytes(32);
  return { publicKey: toHex(x25519.getPublicKey(secretKey)), secretKey: toHex(secretKey) };
}

const words = (bytes: Uint8Array) => new Uint32Array(Uint8Array.from(bytes).buffer);

/** Throws for a public key of low order, with which anybody could read along. */
function agreeOnKey(secretKey: string, publicKey: string): Uint8Array {
  const shared = x25519.getSharedSecret(fromHex(secretKey), fromHex(publicKey));
  const key = new Uint32Array(8);
  hsalsa(words(utf8.encode('expand 32-byte k')), words(shared), new Uint32Array(4), key);
  return new Uint8Array(key.buffer);
}
