import type { WalletAccount } from '@/core/appState/appState';
import { utf8 } from '@/ton/bytes';
import { WalletVersions } from '@/ton/wallets/versions';
import { accountsOfPhrase } from '../keys/accountsOfPhrase';
import { sealForDevice } from './sealForDevice';

/** The account that a recovery phrase has with one version of the wallet contract, its phrase sealed for this device. */
export async function createWalletFromMnemonics(
  words: readonly string[],
  testOnly: boolean,
  version: WalletVersions = WalletVersions.v5R1,
  passcode?: string,
): Promise<WalletAccount> {
  const [account] = await accountsOfPhrase(words, [version], testOnly);
  return { ...account!, secretKeyEnc: await sealForDevice(utf8.encode(words.join(' ')), passcode) };
}
