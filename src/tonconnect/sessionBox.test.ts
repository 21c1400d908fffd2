/*
 * Tests the session's encryption against tweetnacl, an independent implementation that plays the
 * web app. Both sides share just the public keys, and a message is the nonce followed by the box.
 */
import nacl from 'tweetnacl';
import { describe, expect, it } from 'vitest';
import { concatBytes, fromBase64, fromHex, toBase64, toHex, utf8 } from '@/ton/bytes';
import { SessionCrypto } from './sessionBox';

const app = nacl.box.keyPair();
const appId = toHex(app.publicKey);
const wallet = new SessionCrypto();

function sealedByApp(text: string): Uint8Array {
  const nonce = nacl.randomBytes(24);
  return concatBytes(nonce, nacl.box(utf8.encode(text), nonce, fromHex(wallet.sessionId), app.secretKey));
}

describe('the session box', () => {
  it.each(['', '{"id":"1"}', 'Привет 👋'.repeat(500)])('is the box of NaCl, both ways (%#)', (text) => {
    // A session rebuilt from its stored keys must still open what was sealed for the first object.
    const restored = new SessionCrypto(wallet.keyPair());
    expect(restored.decrypt(toBase64(sealedByApp(text)), appId)).toBe(text);

    const sent = fromBase64(restored.encrypt(text, appId));
    const opened = nacl.box.open(sent.subarray(24), sent.subarray(0, 24), fromHex(wallet.sessionId), app.secretKey);
    expect(utf8.decode(opened!)).toBe(text);
  });

  it('takes a new nonce for each message', () => {
    // 32 Base64 characters hold 24 bytes, which is exactly the nonce.
    expect(wallet.encrypt('a', appId).slice(0, 32)).not.toBe(wallet.encrypt('a', appId).slice(0, 32));
  });

  it('refuses a message with any byte changed, a cut one, and one of another peer', () => {
    const message = sealedByApp('pay');
    // The message has 24 bytes of nonce, 16 of tag and 3 of text, so 43 positions are each flipped
    // and cut at.
    for (let at = 0; at < message.length; at++) {
      const changed = message.map((byte, index) => (index === at ? byte ^ 1 : byte));
      expect(() => wallet.decrypt(toBase64(changed), appId)).toThrow();
      expect(() => wallet.decrypt(toBase64(message.subarray(0, at)), appId)).toThrow();
    }
    expect(() => wallet.decrypt(toBase64(message), new SessionCrypto().sessionId)).toThrow();
  });

  it('seals nothing for a key of zeros', () => {
    expect(() => wallet.encrypt('a', '00'.repeat(32))).toThrow();
  });

  it('shows no secret when it is written out', () => {
    // Serialising skips private `#` fields, which leaves the public id alone.
    expect(JSON.parse(JSON.stringify(wallet))).toEqual({ sessionId: wallet.sessionId });
  });
});
