import { type Network, networkName } from '@/core/network';
import { parseAddress } from '@/ton/address';

export const CONTRACTS_DEPOSIT_BY_DETAILS = ['ton.card.v7', 'ton.card.v8', 'ton.jetton.v3', 'ton.jetton.v3r3'];
export const CONTRACTS_DEPOSIT_BY_DETAILS_SOLANA = ['solana.card.v2'];

/** The comment of a plain transfer that tops an account up. */
export const TOP_UP_MEMO = 'Top Up';

interface Contract {
  network: string;
  contract: string;
}

export const isOnTon = (network: string): boolean => network === 'ton-mainnet' || network === 'ton-testnet';

/** Whether a plain transfer on TON tops the account up. */
export const hasDirectTonDeposit = ({ network, contract }: Contract): boolean =>
  isOnTon(network) && CONTRACTS_DEPOSIT_BY_DETAILS.includes(contract);

/** The same on Solana. */
export const hasDirectSolanaDeposit = ({ network, contract }: Contract): boolean =>
  network === 'solana' && CONTRACTS_DEPOSIT_BY_DETAILS_SOLANA.includes(contract);

/** An account without one is topped up in the service's web app alone. */
export const hasDirectDeposit = (account: Contract): boolean =>
  hasDirectTonDeposit(account) || hasDirectSolanaDeposit(account);

interface Purse extends Contract {
  cryptoCurrency?: { ticker: string; tokenContract?: string };
}

/** The comment without which a plain transfer is sent back. The oldest contract demands none. */
export const demandedMemo = ({ contract, cryptoCurrency }: Purse): string | undefined =>
  cryptoCurrency?.ticker === 'TON' && contract !== 'ton.card.v7' ? TOP_UP_MEMO : undefined;

interface Standing extends Purse {
  type?: string;
  state: string;
}

/** Whether it belongs to the network in use. A list has accounts of both TON networks. */
export const standsHere = (account: { network: string }, network: Network): boolean =>
  account.network === 'solana' || account.network === `ton-${networkName(network)}`;

/**
 * Whether money may be led there. A list may keep closed accounts: what is sent to one, or to the other network, is lost.
 * Nobody knows what a new type of account does with it, or what one takes that names no currency.
 */
export const isOpenHere = (account: Standing, network: Network): boolean =>
  standsHere(account, network) &&
  [undefined, 'crypto', 'vesting'].includes(account.type) &&
  !!account.cryptoCurrency?.ticker &&
  account.state !== 'CLOSED' &&
  account.state !== 'MANUALLY_CLOSED';

/** Whether to offer it for a transfer on TON. A name alone doesn't say which token it takes. */
export const isTonRecipient = (account: Standing & { address?: string | null }, network: Network): boolean =>
  isOpenHere(account, network) &&
  hasDirectTonDeposit(account) &&
  (account.cryptoCurrency?.ticker === 'TON' || !!account.cryptoCurrency?.tokenContract) &&
  !!parseAddress(account.address ?? '');
