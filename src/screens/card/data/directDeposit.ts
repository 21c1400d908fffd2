import type { NuvelaAccount } from './useNuvelaAccounts';

const CONTRACTS_DEPOSIT_BY_DETAILS = ['ton.card.v7', 'ton.card.v8', 'ton.jetton.v3', 'ton.jetton.v3r3'];

/** Whether a plain transfer on TON tops the account up. */
export const hasDirectTonDeposit = ({ network, contract }: NuvelaAccount): boolean =>
  network !== 'solana' && CONTRACTS_DEPOSIT_BY_DETAILS.includes(contract);
