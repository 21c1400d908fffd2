import { appOrigin, hosts } from '../../localnet/hosts';
import type { Localnet } from '../../localnet/start';

/** A `fetch` for the app's code in Node: it reaches this local network under the addresses that the app is built for. */
export function fetchFrom({ urls }: Localnet) {
  const { fetch } = globalThis;
  return (url: string, init?: RequestInit) => {
    const host = hosts.find((one) => new URL(url).origin === appOrigin(one));
    return fetch(host ? url.replace(appOrigin(host), urls[host]) : url, init);
  };
}
