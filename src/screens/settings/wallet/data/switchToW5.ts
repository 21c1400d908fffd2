import type { WalletAccount } from '@/core/appState/appState';
import { contractFromPublicKey } from '@/ton/wallets/contractFromPublicKey';
import { WalletVersions } from '@/ton/wallets/versions';
import { addWallets } from '../../../onboarding/data/addWallets';

/** Selects the W5 wallet of an account's key, and adds it if the device lacks it. No secret is opened for that. */
export function switchToW5(account: WalletAccount, isTestnet: boolean): void {
  const version = WalletVersions.v5R1;
  const { address } = contractFromPublicKey(account.publicKey, version, isTestnet);
  addWallets([{ ...account, address, addressString: address.toString({ testOnly: isTestnet }), version }], isTestnet);
}
