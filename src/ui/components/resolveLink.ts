import { errorText, warn } from '@/core/log';
import { settings } from '@/core/settings';

const ipfs = 'ipfs://';

/** The address from which the picture under a link can be loaded, if there is one. */
export function resolveLink(link: string): string | undefined {
  const address = link.startsWith(ipfs) ? settings.IPFS_GATEWAY_URL + link.slice(ipfs.length) : link;
  try {
    return new URL(address) && address;
  } catch (error) {
    warn(`resolveLink error: ${errorText(error)}`);
    return undefined;
  }
}
