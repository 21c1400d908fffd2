import { createContext, use } from 'react';
import type { LedgerWallet } from '@/core/appState/ledgerRecords';
import type { LedgerAddress } from '@/ledger/LedgerClient.types';
import type { ConnectionState, LedgerConnection } from './createConnection';

interface ResetOptions {
  /** Asks first, then forgets the account in use. */
  isLogout?: boolean;
  onLogoutCallback?: () => void;
}

export interface LedgerTransport extends ConnectionState {
  /** Closes the link before it. */
  setLedgerConnection: (connection: LedgerConnection | undefined) => void;
  /** The account in use: the one of `wallets` that `ledgerAddressAtom` names. */
  addr?: LedgerWallet;
  /** Selects an account, and keeps it when it is new. */
  setAddr: (account: LedgerWallet | undefined) => void;
  /** Connects by USB. Fails when no device is found. */
  startHIDSearch: () => Promise<void>;
  /** Starts the search, or starts it anew. */
  startBleSearch: () => void;
  /** Without options it drops the connection and ends the search; accounts and selection stay. */
  reset: (options?: ResetOptions) => void;
  /** The accounts of the network in use. */
  wallets: readonly LedgerWallet[];
  /** Of the account in use. */
  ledgerName: string;
  /** Drops what is left of the connection, and offers to connect. */
  onShowLedgerConnectionError: (onCancel?: () => void) => void;
  /** The same where the connected device is another than that of the account in use. `title` says what failed. */
  onOtherLedger: (title: string) => void;
  /** Shows the address of the account in use on the device. The caller compares it with its own. */
  verifySelectedAddress: (testOnly: boolean) => Promise<LedgerAddress>;
}

/** Outside the provider there is neither a device nor an account. */
export const TransportContext = createContext<LedgerTransport>({
  setAddr: () => {},
  setLedgerConnection: () => {},
  startHIDSearch: () => Promise.reject(new Error('Failed to create HID transport')),
  startBleSearch: () => {},
  bleSearchState: undefined,
  reset: () => {},
  wallets: [],
  ledgerName: '',
  onShowLedgerConnectionError: () => {},
  onOtherLedger: () => {},
  isReconnectLedger: false,
  verifySelectedAddress: () => Promise.reject(new Error('No address or transport')),
});

export const useLedgerTransport = (): LedgerTransport => use(TransportContext);
