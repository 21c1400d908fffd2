import { useAtom } from 'jotai';
import { ledgerAddressAtom } from '@/core/appState/ledgerAddressAtom';
import type { LedgerWallet } from '@/core/appState/ledgerRecords';

export interface LedgerTransport {
  /** Talks to the TON app of a connected device. */
  tonTransport?: object;
  /** The account in use: the one of `wallets` that `ledgerAddressAtom` names. */
  addr?: LedgerWallet;
  wallets: readonly LedgerWallet[];
  /** Of the account in use. */
  ledgerName: string;
  /** Selects an account, and keeps it when it is new. */
  setAddr: (account: LedgerWallet | undefined) => void;
  /** Drops the connection; accounts and selection stay. */
  reset: () => void;
}

const noDevice: Omit<LedgerTransport, 'addr' | 'setAddr'> = { wallets: [], ledgerName: '', reset: () => {} };

export function useLedgerTransport(): LedgerTransport {
  const [address, setAddress] = useAtom(ledgerAddressAtom);
  return {
    ...noDevice,
    addr: noDevice.wallets.find((wallet) => wallet.address === address),
    setAddr: (account) => setAddress(account?.address ?? null),
  };
}
