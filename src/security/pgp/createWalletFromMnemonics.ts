import type { WalletAccount } from '@/core/appState/appState';
import { deriveUtilityKey } from '@/core/utilityKey';
import { pbkdf2Sha512 } from '@/platform/pbkdf2';
import { utf8 } from '@/ton/bytes';
import { mnemonicToKeyPair } from '@/ton/keys/mnemonic';
import { contractFromPublicKey } from '@/ton/wallets/contractFromPublicKey';
import { WalletVersions } from '@/ton/wallets/versions';
import { sealForDevice } from './sealForDevice';

/** The account that a recovery phrase has with one version of the wallet contract, its phrase sealed for this device. */
export async function createWalletFromMnemonics(
  words: readonly string[],
  testOnly: boolean,
  version: WalletVersions = WalletVersions.v5R1,
  passcode?: string,
): Promise<WalletAccount> {
  const { publicKey } = await mnemonicToKeyPair(words, pbkdf2Sha512);
  const utilityKey = await deriveUtilityKey(words);
  const secretKeyEnc = await sealForDevice(utf8.encode(words.join(' ')), passcode);
  const { address } = contractFromPublicKey(publicKey, version, testOnly);
  return { address, publicKey, secretKeyEnc, utilityKey, addressString: address.toString({ testOnly }), version };
}
