import { useState } from 'react';
import { useWalletVersion } from '@/core/appState/currentAddress';
import { useScreenAccount } from '@/core/appState/useScreenAccount';
import { useLeavingSignal } from '@/core/lifecycle/useLeavingSignal';
import { useNetwork } from '@/core/network';
import { currentOwner } from '@/navigation/links/linkContext';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import type { PageMessage } from '@/platform/pageView/types';
import { useLedgerTransport } from '@/security/ledger/useLedgerTransport';
import { Address } from '@/ton/address';
import { useToaster } from '@/ui/feedback/Toasts';
import { tonConnectDeviceInfo } from '../data/deviceInfo';
import { askedWallet } from '../data/remoteRequest';
import { createPageBridge, type PageSource } from './pageBridge';

interface Options extends Pick<PageSource, 'followsPage'> {
  /** Of the wallet; the one in use when absent. The bridge keeps the one that it began with. */
  address?: string;
  /** Whether `address` is a hardware wallet's. */
  isLedger?: boolean;
}

/** TON Connect for the pages of a web view. `script` runs before each load, and `onMessage` hears all that a page posts. */
export function useDAppBridge(url: string, { followsPage, ...given }: Options = {}) {
  const navigation = useTypedNavigation();
  const toaster = useToaster();
  const ledger = useLedgerTransport();
  const leaving = useLeavingSignal();
  const network = useNetwork();
  const inUse = useScreenAccount();
  const [address] = useState(() => (given.address ? Address.parse(given.address) : inUse!.address));
  const [isLedger] = useState(given.address ? !!given.isLedger : !!inUse?.isLedger);
  const version = useWalletVersion(address);
  const [bridge] = useState(() =>
    createPageBridge({
      ...askedWallet({ address, version }, network),
      isLedger,
      device: tonConnectDeviceInfo(version),
    }),
  );

  const showError = (message: string) => toaster.show({ message, type: 'error' });
  const mayAsk = () => !leaving().aborted && !!currentOwner(isLedger)?.equals(address);
  const onMessage = (message: PageMessage) =>
    bridge.onMessage(message, { url, followsPage }, { navigation, ledger, showError, mayAsk });
  return { ...bridge, onMessage };
}
