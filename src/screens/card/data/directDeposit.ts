export const CONTRACTS_DEPOSIT_BY_DETAILS = ['ton.card.v7', 'ton.card.v8', 'ton.jetton.v3', 'ton.jetton.v3r3'];
export const CONTRACTS_DEPOSIT_BY_DETAILS_SOLANA = ['solana.card.v2'];

interface Contract {
  network: string;
  contract: string;
}

export const isOnTon = (network: string): boolean => network === 'ton-mainnet' || network === 'ton-testnet';

/** Whether a plain transfer on TON tops the account up. */
export const hasDirectTonDeposit = ({ network, contract }: Contract): boolean =>
  isOnTon(network) && CONTRACTS_DEPOSIT_BY_DETAILS.includes(contract);

/** The same on Solana. An account with neither is topped up in the service's web app alone. */
export const hasDirectSolanaDeposit = ({ network, contract }: Contract): boolean =>
  network === 'solana' && CONTRACTS_DEPOSIT_BY_DETAILS_SOLANA.includes(contract);
