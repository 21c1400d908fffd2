/*
 * Signs every kind of payload with three sample wallets and gives the result to a verifier that
 * acts as the app's server. The untouched result must pass; then one field at a time is changed,
 * and the signature must no longer fit.
 */
import { describe, expect, it } from 'vitest';
import { toHex } from '@/ton/bytes';
import { beginCell } from '@/ton/cell/Builder';
import { commentBody } from '@/ton/comment';
import { storeStateInit } from '@/ton/tlb/stateInit';
import { sampleWallets } from '../../localnet/people';
import { verifyData } from '../../localnet/tonconnect/verify';
import { bigEndian, littleEndian } from './integerBytes';
import type { SignDataPayload } from './protocol';
import { signData } from './signData';

const now = 1_800_000_000;
const cell = commentBody('A cell').toBase64();
/**
 * Each payload comes with the changes that must break its signature. For the binary one, the
 * second change keeps the same three bytes but calls them text, so just the 'txt' or 'bin' mark in
 * the hash tells them apart.
 */
const payloads: [SignDataPayload, object[]][] = [
  [{ type: 'text', text: 'Согласен ✓' }, [{ text: 'Согласен' }]],
  [{ type: 'binary', bytes: 'QUJD' }, [{ bytes: 'QUJE' }, { type: 'text', text: 'ABC' }]],
  [{ type: 'cell', schema: 'note#_ имя:Text = Note;', cell }, [{ schema: '' }, { cell: commentBody('B').toBase64() }]],
];

describe.each([
  ['v4R2', 'app.test:8443'],
  ['v5R1', 'пример.рф'],
  ['v5R1Testnet', 'a.b.test'],
] as const)('data that %s signs for %s', (name, domain) => {
  const { wallet, keys } = sampleWallets[name];
  const account = {
    address: wallet.address.toRawString(),
    walletStateInit: beginCell().storeWritable(storeStateInit(wallet.init)).endCell().toBase64(),
    publicKey: toHex(keys.publicKey),
  };

  it.each(payloads)("passes the app's server, and fails with one field changed (%#)", (payload, changes) => {
    // The extra member isn't hashed, but comes back in the result's payload.
    const asked = { ...payload, unknown: 'member' };
    const result = signData(asked, { address: wallet.address, domain, timestamp: now, secretKey: keys.secretKey });
    expect(verifyData({ account, asked, result }, { domain, now })).toEqual({ ok: true });

    const changed = changes.map((change) => ({ payload: { ...asked, ...change } }));
    for (const change of [...changed, { timestamp: now + 1 }, { domain: 'other.test' }]) {
      const other = { ...result, ...change };
      // The altered payload and domain are also what the verifier is told to expect. So it can't
      // stop at a mismatch between request and result, and has to reach the signature.
      const verdict = verifyData({ account, asked: other.payload, result: other }, { domain: other.domain, now });
      expect(verdict).toEqual({ ok: false, reason: 'The signature is wrong' });
    }
  });
});

// Plain number shifts work on 32 bits and would turn 2 ** 32 + 2 into 2.
it('writes the masterchain and times beyond 32 bits', () => {
  expect(toHex(bigEndian(-1, 4))).toBe('ffffffff');
  expect(toHex(bigEndian(2 ** 32 + 2, 8))).toBe('0000000100000002');
  expect(toHex(littleEndian(2 ** 32 + 2, 8))).toBe('0200000001000000');
});
