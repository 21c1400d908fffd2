/*
 * Turns a domain and the wallet that owns the page into the script to inject. The contract is
 * derived first, because its address is needed to look up the domain key; with a key, the signed
 * config and the safe area go into the script together.
 */
import { Platform } from 'react-native';
import type { EdgeInsets } from 'react-native-safe-area-context';
import type { WalletAccount } from '@/core/appState/appState';
import { isIos } from '@/platform/os';
import { toBase64 } from '@/ton/bytes';
import { contractFromPublicKey } from '@/ton/wallets/contractFromPublicKey';
import { walletConfigFromContract } from '@/ton/wallets/walletConfig';
import { createDomainSignature, getDomainKey } from '../data/domainKeys';
import { createInjectSource, type InjectSourceConfig } from '../data/interfaces/requestInterfaces';

interface PageOwner {
  account: Pick<WalletAccount, 'publicKey' | 'version'>;
  isTestnet: boolean;
  /** How the user has addresses of wallets written. */
  bounceable: boolean;
  /**
   * Becomes part of the script's text, so a change of insets would give another script.
   */
  safeArea: EdgeInsets;
}

/** The script that gives a domain's pages "quillon-x"; empty without its key. It is signed now, so no two are equal. */
export function injectSourceFromDomain(domain: string, { account, isTestnet, bounceable, safeArea }: PageOwner) {
  const contract = contractFromPublicKey(account.publicKey, account.version, isTestnet);
  const key = getDomainKey(domain, contract.address);
  // Without a key there is nothing to sign with. Callers must take the empty string as "not
  // ready", not as a script.
  if (!key) return '';
  const { walletConfig, type: walletType } = walletConfigFromContract(contract);
  const config: InjectSourceConfig = {
    version: 1,
    platform: isIos ? 'ios' : 'android',
    platformVersion: Platform.Version,
    network: isTestnet ? 'testnet' : 'mainnet',
    address: contract.address.toString({ testOnly: isTestnet, bounceable }),
    publicKey: toBase64(account.publicKey),
    walletConfig,
    walletType,
    ...createDomainSignature(domain, key, account, isTestnet),
  };
  return createInjectSource({ config, safeArea });
}
