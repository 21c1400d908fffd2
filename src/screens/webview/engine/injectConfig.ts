/*
 * Assembles the description of the wallet that a page gets, together with a signature for its
 * domain. The contract is worked out again from the public key and version, and both the address
 * and the wallet config are read from it, so they belong together. The caller must already hold
 * the domain key.
 */
import { Platform } from 'react-native';
import type { WalletAccount } from '@/core/appState/appState';
import { isIos } from '@/platform/os';
import { toBase64 } from '@/ton/bytes';
import { contractFromPublicKey } from '@/ton/wallets/contractFromPublicKey';
import { walletConfigFromContract } from '@/ton/wallets/walletConfig';
import { createDomainSignature, type DomainKey } from '../data/domainKeys';

/** What a page finds in "quillon-x". It is signed now, so no two are equal. */
export function injectConfigFor(
  domain: string,
  key: DomainKey,
  account: Pick<WalletAccount, 'publicKey' | 'version'>,
  { isTestnet, bounceable }: { isTestnet: boolean; bounceable: boolean },
) {
  const contract = contractFromPublicKey(account.publicKey, account.version, isTestnet);
  const { walletConfig, type: walletType } = walletConfigFromContract(contract);
  // The signature's fields are spread last, so one that shared a name with a field above would
  // replace it.
  return {
    version: 1,
    platform: isIos ? 'ios' : 'android',
    platformVersion: Platform.Version,
    network: isTestnet ? 'testnet' : 'mainnet',
    address: contract.address.toString({ testOnly: isTestnet, bounceable }),
    publicKey: toBase64(account.publicKey),
    walletConfig,
    walletType,
    ...createDomainSignature(domain, key, account, isTestnet),
  } as const;
}
