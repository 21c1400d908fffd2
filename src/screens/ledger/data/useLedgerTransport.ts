import { useAtom } from 'jotai';
import { ledgerAddressAtom } from '@/core/appState/ledgerAddressAtom';
import type { LedgerWallet } from '@/core/appState/ledgerRecords';
import type { LedgerAddress, LedgerClient } from '@/ledger/LedgerClient.types';
import type { BleDescriptor, LedgerLink } from '@/platform/ledgerLink.types';

export type LedgerConnection =
  | { type: 'ble'; transport: LedgerLink; device: BleDescriptor }
  | { type: 'hid'; transport: LedgerLink; device?: undefined };

export type BleSearchState =
  | { type: 'ongoing'; devices: readonly BleDescriptor[] }
  | { type: 'completed'; success: true; devices: readonly BleDescriptor[] }
  | { type: 'completed'; success: false }
  | { type: 'permissions-failed' }
  | undefined;

export interface ResetOptions {
  /** Asks first, then forgets the account in use. */
  isLogout?: boolean;
  onLogoutCallback?: () => void;
  /** Forgets every account, of both networks, without asking. */
  isFullSilentLogout?: boolean;
}

export interface LedgerTransport {
  /** Talks to the TON app of the connected device. */
  tonTransport?: LedgerClient;
  ledgerConnection?: LedgerConnection;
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
  bleSearchState: BleSearchState;
  /** Without options it drops the connection and ends the search; accounts and selection stay. */
  reset: (options?: ResetOptions) => void;
  /** The accounts of the network in use. */
  wallets: readonly LedgerWallet[];
  /** Of the account in use. */
  ledgerName: string;
  /** Drops what is left of the connection, and offers to connect. */
  onShowLedgerConnectionError: (onCancel?: () => void) => void;
  isReconnectLedger: boolean;
  /** Shows the address of the account in use on the device. The caller compares it with its own. */
  verifySelectedAddress: (testOnly: boolean) => Promise<LedgerAddress>;
}

const noDevice: Omit<LedgerTransport, 'addr' | 'setAddr'> = {
  setLedgerConnection: () => {},
  startHIDSearch: () => Promise.reject(new Error('Failed to create HID transport')),
  startBleSearch: () => {},
  bleSearchState: undefined,
  reset: () => {},
  wallets: [],
  ledgerName: '',
  onShowLedgerConnectionError: () => {},
  isReconnectLedger: false,
  verifySelectedAddress: () => Promise.reject(new Error('No address or transport')),
};

export function useLedgerTransport(): LedgerTransport {
  const [address, setAddress] = useAtom(ledgerAddressAtom);
  return {
    ...noDevice,
    addr: noDevice.wallets.find((wallet) => wallet.address === address),
    setAddr: (account) => setAddress(account?.address ?? null),
  };
}
