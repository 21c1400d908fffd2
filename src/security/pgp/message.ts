import { randomBytes } from '@noble/hashes/utils.js';
import { z } from 'zod';
import { settings } from '@/core/settings';
import { toBase64 } from '@/ton/bytes';

const exportSchema = z.object({
  version: z.literal(1),
  wallets: z.array(
    z.object({
      name: z.string(),
      /** In friendly form; for people who open the message by other means. */
      address: z.string().default(''),
      /** The recovery phrase, its words joined by blanks. */
      mnemonic: z.string(),
    }),
  ),
});
export type WalletExportData = z.infer<typeof exportSchema>;

/** The app's own OpenPGP keys, in ASCII armor. */
export interface PGPKeyPair {
  privateKey: string;
  publicKey: string;
  /** Opens the private key. */
  passphrase: string;
}

// Large, and hardly ever used.
const loadOpenPgp = () => import('openpgp');

/** Answers an armored message that only the holder of the recipient's private key can read. */
export async function encryptWalletData(record: WalletExportData, recipientKey: string): Promise<string> {
  const { createMessage, encrypt, readKey } = await loadOpenPgp();
  return encrypt({
    message: await createMessage({ text: JSON.stringify(record) }),
    encryptionKeys: await readKey({ armoredKey: recipientKey }),
  });
}

export async function decryptWalletData(
  message: string,
  privateKey: string,
  passphrase: string,
): Promise<WalletExportData> {
  const { decrypt, decryptKey, readMessage, readPrivateKey } = await loadOpenPgp();
  const { data } = await decrypt({
    message: await readMessage({ armoredMessage: message }),
    decryptionKeys: await decryptKey({
      privateKey: await readPrivateKey({ armoredKey: privateKey }),
      passphrase,
    }),
  });
  const record = exportSchema.safeParse(JSON.parse(data));
  if (!record.success) throw new Error('Invalid wallet export data format');
  return record.data;
}

const hasArmor = (text: string, label: string): boolean =>
  ['BEGIN', 'END'].every((end) => text.includes(`-----${end} ${label}-----`));

/** Look only for the two lines around the armor. The library judges what lies between them. */
export const validatePGPPublicKey = (text: string): boolean => hasArmor(text, 'PGP PUBLIC KEY BLOCK');
export const validatePGPMessage = (text: string): boolean => hasArmor(text, 'PGP MESSAGE');

export const generatePassphrase = (): string => toBase64(randomBytes(32));

export async function generatePGPKeyPair(): Promise<PGPKeyPair> {
  const { generateKey } = await loadOpenPgp();
  const passphrase = generatePassphrase();
  const { privateKey, publicKey } = await generateKey({
    type: 'ecc',
    // Other programs in wide use can't encrypt to the newer kind yet.
    curve: 'curve25519Legacy',
    userIDs: [{ name: 'Quillon Wallet', email: settings.PGP_CONTACT_EMAIL }],
    passphrase,
  });
  return { privateKey, publicKey, passphrase };
}
