import { WalletContractV4 } from './classic';
import { WalletContractV5R1 } from './v5r1/WalletContractV5R1';
import { WalletVersions } from './versions';

/**
 * The wallet that an account stands for. The same key, version and network always give the same address;
 * V5R1 addresses differ between networks.
 */
export function contractFromPublicKey(
  publicKey: Uint8Array,
  version: WalletVersions = WalletVersions.v4R2,
  isTestnet = false,
): WalletContractV4 | WalletContractV5R1 {
  if (version === WalletVersions.v5R1) {
    return WalletContractV5R1.create({ workchain: 0, publicKey, walletId: { networkGlobalId: isTestnet ? -3 : -239 } });
  }
  return WalletContractV4.create({ workchain: 0, publicKey });
}
