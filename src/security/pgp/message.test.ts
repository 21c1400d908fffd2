/*
 * Checks the message format against the real library: a fixture made by GnuPG must open, and
 * records must survive a round trip. The rest covers refusals: a wrong key, a record of the wrong
 * shape, and text without its armor lines.
 */
import { expect, test } from 'vitest';
import fromGnuPG from './gnupgMessage.json' with { type: 'json' };
import {
  decryptWalletData,
  encryptWalletData,
  generatePGPKeyPair,
  validatePGPMessage,
  validatePGPPublicKey,
  type WalletExportData,
} from './message';

const { privateKey, publicKey, passphrase, message } = fromGnuPG;

test('opens what GnuPG 2.2 encrypted to a key of the app', async () => {
  const { wallets } = await decryptWalletData(message, privateKey, passphrase);
  expect(wallets[0]).toMatchObject({
    name: 'From GnuPG',
    mnemonic: expect.stringMatching(/^hospital stove .* solution$/),
  });
});

test('only the recipient opens a message, and only a wallet record is taken', async () => {
  // The umlaut and the emoji show that text beyond ASCII comes back unchanged.
  const record: WalletExportData = { version: 1, wallets: [{ name: 'Söde 💎', address: 'EQ…', mnemonic: 'a b' }] };
  const sealed = await encryptWalletData(record, publicKey);
  expect(await decryptWalletData(sealed, privateKey, passphrase)).toEqual(record);

  const stranger = await generatePGPKeyPair();
  await expect(decryptWalletData(sealed, stranger.privateKey, stranger.passphrase)).rejects.toThrow();
  for (const other of [
    { ...record, version: 2 },
    { version: 1, wallets: 'none' },
  ]) {
    // The cast gets past the type, so that a readable message carries a record the schema refuses:
    // first for its version, then for wallets that are no array.
    const odd = await encryptWalletData(other as unknown as WalletExportData, publicKey);
    await expect(decryptWalletData(odd, privateKey, passphrase)).rejects.toThrow('Invalid wallet export data format');
  }
});

test('tells keys and messages by the lines around them', () => {
  expect([validatePGPPublicKey(publicKey), validatePGPMessage(publicKey)]).toEqual([true, false]);
  expect([validatePGPPublicKey(message), validatePGPMessage(message)]).toEqual([false, true]);
  // Cutting 20 characters breaks the END line, while the BEGIN line is still whole. Both are
  // needed.
  expect(validatePGPMessage(message.slice(0, -20))).toBe(false);
});
