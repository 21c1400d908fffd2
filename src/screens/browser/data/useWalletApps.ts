import { useNetwork } from '@/core/network';
import { useExtensions } from '@/sync/apps/extensions';
import { nuvelaUrl } from '@/sync/card/nuvelaUrl';
import { useTonConnectExtensions } from '@/sync/tonconnect/connectedApps';
import { isOwnSite } from '@/sync/tonconnect/isOwnSite';

/** What stands under "Extensions": the selected wallet's installed apps of the older protocol, and those over TON Connect. */
export function useWalletApps() {
  const { isTestnet } = useNetwork();
  const [{ installed }, , isRead] = useExtensions();
  const connected = useTonConnectExtensions();
  return {
    /** Whether the installed ones are known. */
    isRead,
    // Nobody else speaks for our own services: their pages show what an address says.
    installed: Object.entries(installed).filter(([, { url }]) => !isOwnSite(url)),
    connected: Object.entries(connected).filter(([, { url }]) => url !== nuvelaUrl(isTestnet)),
  };
}
