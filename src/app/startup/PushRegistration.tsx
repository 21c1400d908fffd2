import { useEffect } from 'react';
import { useAppState } from '@/core/appState/appStateAtom';
import { useNetwork } from '@/core/network';
import { registerForPush, setupAPNsTokenHandler } from '@/core/service/pushRegistration';

/** Has the service watch the device's wallets. A change of them ends the run under way and starts anew. */
export function PushRegistration() {
  const appState = useAppState();
  const network = useNetwork();
  useEffect(() => setupAPNsTokenHandler(), []);
  useEffect(() => {
    const outdated = new AbortController();
    // It fails only when it is aborted.
    registerForPush(appState, network, outdated.signal).catch(() => {});
    return () => outdated.abort();
  }, [appState, network]);
  return null;
}
