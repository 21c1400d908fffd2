import type { LedgerWallet } from '@/core/appState/ledgerRecords';

export interface LedgerConnectParams {
  /** The account whose device is connected again; absent while one is added. */
  selectedAddress?: LedgerWallet | null;
}
