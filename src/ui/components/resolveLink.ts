import { errorText, warn } from '@/core/log';
import { settings } from '@/core/settings';

const ipfs = 'ipfs://';
/** The picture library loads nothing for these. It decodes the text itself, and raises for one that is damaged. */
const librarySchemes = ['blurhash:', 'thumbhash:', 'sf:'];

/** The address from which the picture under a link can be loaded, if there is one. */
export function resolveLink(link: string): string | undefined {
  const address = link.startsWith(ipfs) ? settings.IPFS_GATEWAY_URL + link.slice(ipfs.length) : link;
  try {
    return librarySchemes.includes(new URL(address).protocol) ? undefined : address;
  } catch (error) {
    warn(`resolveLink error: ${errorText(error)}`);
    return undefined;
  }
}
