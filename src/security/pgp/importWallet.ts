/*
 * Turns a decrypted backup into accounts on this device. The order matters: the message is opened
 * and its phrase checked before the user is asked for a passcode, and nothing is stored until both
 * accounts are made and compared with those present. Refusals found here are thrown as
 * ImportRefusedError, while a message that doesn't open fails with the error of decryptWalletData.
 */
import { getAppState } from '@/core/appState/appState';
import { warn } from '@/core/log';
import { getWalletsSettings, setWalletsSettings } from '@/core/preferences/walletSettings';
import { rootStore } from '@/core/stores/rootStore';
import { pbkdf2Sha512 } from '@/platform/pbkdf2';
import { saveAccounts } from '@/sync/accounts/saveAccounts';
import { validateMnemonic } from '@/ton/keys/mnemonic';
import { WalletVersions } from '@/ton/wallets/versions';
import { forgetIfNew } from '../keys/newPhrase';
import { createWalletFromMnemonics } from './createWalletFromMnemonics';
import { decryptWalletData, type PGPKeyPair } from './message';

/** Nothing was imported, and the message tells the user why. */
export class ImportRefusedError extends Error {
  override readonly name = 'ImportRefused';
}

interface ImportedWallet {
  name: string;
  /** Of the accounts that the device didn't have yet. */
  versions: WalletVersions[];
}

/**
 * Tells the two accounts of one backup apart, as both take its name: "Savings" becomes "Savings
 * (v5)" and "Savings (v4)".
 */
const suffixes = { [WalletVersions.v5R1]: ' (v5)', [WalletVersions.v4R2]: ' (v4)' };

/** Opens a backup message, adds its first wallet in both contract versions, and selects the first that is new. */
export async function importWallet(
  message: string,
  { privateKey, passphrase }: PGPKeyPair,
  isTestnet: boolean,
  askForPasscode: () => Promise<string>,
): Promise<ImportedWallet> {
  const { wallets } = await decryptWalletData(message, privateKey, passphrase);
  const [entry] = wallets;
  if (!entry) throw new ImportRefusedError('No wallet found in decrypted data');

  const { name } = entry;
  // Trimming drops a line break that clings to a word. Two blanks in a row still leave an empty
  // word, which stays in the list and fails the check below.
  const words = entry.mnemonic.split(' ').map((word) => word.trim().toLowerCase());
  if (!(await validateMnemonic(words, pbkdf2Sha512))) {
    warn(`Invalid mnemonic for wallet: ${name}`);
    throw new ImportRefusedError('Invalid seed phrase in the encrypted data');
  }

  const passcode = await askForPasscode();
  const accounts = [
    await createWalletFromMnemonics(words, isTestnet, WalletVersions.v5R1, passcode),
    await createWalletFromMnemonics(words, isTestnet, WalletVersions.v4R2, passcode),
  ];
  // Read only now, after the passcode and the key work. No wait lies between this and the write
  // below, so an account that was added meanwhile isn't overwritten.
  const { addresses: present } = getAppState();
  const added = accounts.filter(({ address }) => !present.some((other) => other.address.equals(address)));
  if (added.length === 0) throw new ImportRefusedError('Both wallet versions already exist');

  // New accounts go to the end, so present.length is the index of the first of them: with one
  // account present, index 1 is selected. When both are new, that is v5R1.
  rootStore().set(saveAccounts, { addresses: [...present, ...added], selected: present.length }, isTestnet);
  forgetIfNew(words.join(' '));
  const names = added.map(({ addressString, version }) => [
    addressString,
    { name: name + suffixes[version], avatar: null, color: null },
  ]);
  // The new entries are spread last, so they replace settings left under the same address.
  setWalletsSettings({ ...getWalletsSettings(), ...Object.fromEntries(names) });
  return { name, versions: added.map(({ version }) => version) };
}
