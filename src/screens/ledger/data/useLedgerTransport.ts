import type { LedgerWallet } from '@/core/appState/ledgerRecords';

export interface LedgerTransport {
  /** Talks to the TON app of a connected device. */
  tonTransport?: object;
  /** The account in use. */
  addr?: LedgerWallet;
  wallets: readonly LedgerWallet[];
  /** Of the account in use. */
  ledgerName: string;
  /** Selects an account, and keeps it when it is new. */
  setAddr: (account: LedgerWallet | undefined) => void;
  /** Drops the connection; accounts and selection stay. */
  reset: () => void;
}

const nothing: LedgerTransport = { wallets: [], ledgerName: '', setAddr: () => {}, reset: () => {} };

export const useLedgerTransport = (): LedgerTransport => nothing;
