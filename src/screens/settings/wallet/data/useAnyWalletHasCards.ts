import { notifyManager } from '@tanstack/react-query';
import { useSyncExternalStore } from 'react';
import { useAppState } from '@/core/appState/appStateAtom';
import { useNetwork } from '@/core/network';
import { queryClient } from '@/sync/cache/queryClient';
import { getHasNuvelaProducts } from '@/sync/parties/hasNuvelaProducts';

const subscribe = (listener: () => void) => queryClient.getQueryCache().subscribe(notifyManager.batchCalls(listener));

/** Whether any wallet of the device is known to have products of the card service. */
export function useAnyWalletHasCards(): boolean {
  const { addresses } = useAppState();
  const { isTestnet } = useNetwork();
  return useSyncExternalStore(subscribe, () =>
    addresses.some(({ address }) => getHasNuvelaProducts(address.toString({ testOnly: isTestnet }))),
  );
}
