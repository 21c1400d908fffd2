import { contractFromPublicKey } from '@/ton/wallets/contractFromPublicKey';
import { WalletVersions } from '@/ton/wallets/versions';
import type { WalletAccount } from './appState';

/** What an account's address follows from, and the address. */
export type KeyedAccount = Pick<WalletAccount, 'address' | 'addressString' | 'publicKey' | 'version'>;

/** A V5R1 wallet has another address on each network. */
export function accountOnNetwork<Account extends KeyedAccount>(account: Account, isTestnet: boolean): Account {
  if (account.version !== WalletVersions.v5R1) return account;
  const { address } = contractFromPublicKey(account.publicKey, account.version, isTestnet);
  return address.equals(account.address)
    ? account
    : { ...account, address, addressString: address.toString({ testOnly: isTestnet }) };
}
