import { useEffect, useRef } from 'react';
import { useSolanaSelectedAccount } from '@/core/appState/currentAddress';
import { useAppVisible } from '@/core/lifecycle/useAppVisible';
import { useNetwork } from '@/core/network';
import { watchSolanaAccount } from './watchSolanaAccount';

/** Keeps the selected account's Solana data up to date while the app is in front. */
export function useSolanaAccountWatcher(): void {
  const address = useSolanaSelectedAccount();
  const network = useNetwork();
  const isInFront = ['active', 'inactive'].includes(useAppVisible());
  const reconnects = useRef({ count: 0 });
  useEffect(
    () => (address && isInFront ? watchSolanaAccount(address, network, reconnects.current) : undefined),
    [address, network, isInFront],
  );
}
