/*
 * Encrypts an exported wallet to a fresh key and decrypts it again, which must give back the same
 * record.
 */
import { expect, test } from '@jest/globals';
import { generateKey } from 'openpgp';
import { installCrypto } from '@/platform/installCrypto';
import { decryptWalletData, encryptWalletData, type WalletExportData } from '@/security/pgp/message';

test('a phrase is exported to a key that announces AEAD', async () => {
  // Comes first, since making the key already needs the crypto functions.
  installCrypto();
  const passphrase = 'open';
  // With aeadProtect the public key says that its owner can read AEAD, which lets the encrypting
  // side choose that format.
  const { privateKey, publicKey } = await generateKey({
    userIDs: [{ name: 'A' }],
    passphrase,
    config: { aeadProtect: true },
  });
  const record: WalletExportData = { version: 1, wallets: [{ name: 'A', address: '', mnemonic: 'a b' }] };
  expect(await decryptWalletData(await encryptWalletData(record, publicKey), privateKey, passphrase)).toEqual(record);
});
