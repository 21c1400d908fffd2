/*
 * Derives the key pair of a phrase, works out the address that its public key has in each offered
 * wallet version on the given network, and leaves out the addresses that the app state already
 * has. An empty answer means there is nothing left to add.
 */
import { getAppState } from '@/core/appState/appState';
import type { Network } from '@/core/network';
import { pbkdf2Sha512 } from '@/platform/pbkdf2';
import type { Address } from '@/ton/address';
import { mnemonicToKeyPair } from '@/ton/keys/mnemonic';
import { contractFromPublicKey } from '@/ton/wallets/contractFromPublicKey';
import { WalletVersions } from '@/ton/wallets/versions';

export interface MissingWallet {
  version: WalletVersions;
  address: Address;
}

/** The newest first, as they are offered. */
export const offeredVersions: readonly WalletVersions[] = [WalletVersions.v5R1, WalletVersions.v4R2];

/** The wallets that a recovery phrase opens and the app doesn't have yet. */
export async function missingWallets(words: readonly string[], { isTestnet }: Network): Promise<MissingWallet[]> {
  const { publicKey } = await mnemonicToKeyPair(words, pbkdf2Sha512);
  // Read after the key has been derived, so an account that was added during that wait counts as
  // present.
  const { addresses } = getAppState();
  return offeredVersions
    .map((version) => ({ version, address: contractFromPublicKey(publicKey, version, isTestnet).address }))
    .filter(({ address }) => !addresses.some((account) => account.address.equals(address)));
}
