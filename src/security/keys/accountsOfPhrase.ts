import type { WalletAccount } from '@/core/appState/appState';
import { deriveUtilityKey } from '@/core/secrets/utilityKey';
import { pbkdf2Sha512 } from '@/platform/pbkdf2';
import { mnemonicToKeyPair } from '@/ton/keys/mnemonic';
import { contractFromPublicKey } from '@/ton/wallets/contractFromPublicKey';
import type { WalletVersions } from '@/ton/wallets/versions';

/** The accounts that a recovery phrase has, one for each version of the wallet contract. Its sealed text is to be added. */
export async function accountsOfPhrase(
  words: readonly string[],
  versions: readonly WalletVersions[],
  testOnly: boolean,
): Promise<Omit<WalletAccount, 'secretKeyEnc'>[]> {
  const { publicKey } = await mnemonicToKeyPair(words, pbkdf2Sha512);
  const utilityKey = await deriveUtilityKey(words);
  return versions.map((version) => {
    const { address } = contractFromPublicKey(publicKey, version, testOnly);
    return { address, addressString: address.toString({ testOnly }), publicKey, utilityKey, version };
  });
}
