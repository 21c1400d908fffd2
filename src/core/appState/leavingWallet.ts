import type { Address } from '@/ton/address';
import { equalBytes } from '@/ton/bytes';
import { accountOnNetwork, type KeyedAccount } from './accountOnNetwork';
import type { WalletAccount } from './appState';
import { solanaAddressFromPublicKey } from './solanaAddress';

/** A wallet that is being taken off the device. */
export interface LeavingWallet {
  account: KeyedAccount;
  /** An account of a hardware wallet, which can be back in seconds. */
  isLedger: boolean;
  /** On mainnet and on testnet. They differ for a V5R1 wallet. */
  addresses: readonly [mainnet: Address, testnet: Address];
  /** A remaining account of the same key. What belongs to the key goes only when there is none. */
  heir: WalletAccount | undefined;
  /** No wallet remains: the device is emptied, also of the accounts of hardware wallets. */
  isLast: boolean;
  /** Every text that its addresses are written as. Without an heir the Solana address is among them. */
  names: readonly string[];
}

/** `rest` are the software wallets that stay. */
export function leavingWallet(account: KeyedAccount, rest: readonly WalletAccount[], isLedger = false): LeavingWallet {
  const addresses = [accountOnNetwork(account, false).address, accountOnNetwork(account, true).address] as const;
  const heir = rest.find(({ publicKey }) => equalBytes(publicKey, account.publicKey));
  const ofKey = heir ? [] : [solanaAddressFromPublicKey(account.publicKey)];
  const names = new Set([...[account.address, ...addresses].flatMap(formsOf), ...ofKey]);
  return { account, isLedger, addresses, heir, isLast: rest.length === 0, names: [...names] };
}

const both = [true, false];

function formsOf(address: Address): string[] {
  const friendly = both.flatMap((bounceable) =>
    both.flatMap((testOnly) => both.map((urlSafe) => address.toString({ bounceable, testOnly, urlSafe }))),
  );
  return [...friendly, address.toRawString(), address.toRawString().toUpperCase()];
}
