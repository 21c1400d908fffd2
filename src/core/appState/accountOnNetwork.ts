import { contractFromPublicKey } from '@/ton/wallets/contractFromPublicKey';
import { WalletVersions } from '@/ton/wallets/versions';
import type { WalletAccount } from './appState';

/** A V5R1 wallet has another address on each network. */
export function accountOnNetwork(account: WalletAccount, isTestnet: boolean): WalletAccount {
  if (account.version !== WalletVersions.v5R1) return account;
  const { address } = contractFromPublicKey(account.publicKey, account.version, isTestnet);
  return address.equals(account.address)
    ? account
    : { ...account, address, addressString: address.toString({ testOnly: isTestnet }) };
}
