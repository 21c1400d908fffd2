import { settings } from '@/core/settings';
import type { Localnet } from '../../localnet/start';

/** A `fetch` for the app's code in Node: it reaches this local network under the addresses that the app is built for. */
export function fetchFrom({ urls }: Localnet) {
  const { fetch } = globalThis;
  return (url: string, init?: RequestInit) =>
    fetch(url.replace(settings.SERVICE_URL, urls.service).replace(settings.TON_MAINNET_URL, urls.mainnet), init);
}
