import { useNetwork } from '@/core/network';
import { useExtensions } from '@/sync/apps/extensions';
import { nuvelaUrl } from '@/sync/card/nuvelaUrl';
import { useTonConnectExtensions } from '@/sync/tonconnect/connectedApps';

/** What stands under "Extensions": the selected wallet's installed apps of the older protocol, and those over TON Connect. */
export function useWalletApps() {
  const { isTestnet } = useNetwork();
  const [{ installed }] = useExtensions();
  const connected = useTonConnectExtensions();
  return {
    installed: Object.entries(installed),
    connected: Object.entries(connected).filter(([, { url }]) => url !== nuvelaUrl(isTestnet)),
  };
}
