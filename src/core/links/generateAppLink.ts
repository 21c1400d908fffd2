import { toUrlSafe, utf8 } from '@/ton/bytes';
import { beginCell } from '@/ton/cell/Builder';
import { ownHost, ownPrefixes } from './linkForms';

/** What one cell holds. */
const MOST_BYTES = 127;

const fits = (text: string) => utf8.encode(text).length <= MOST_BYTES;
const textCell = (text: string) => beginCell().storeBytes(utf8.encode(text)).endCell();

/**
 * The link that installs a web app, as `resolveInstallUrl` reads it. A title that doesn't fit its cell is left out; an
 * address that doesn't is its own link.
 */
export function generateAppLink(url: string, title: string | null | undefined, isTestnet: boolean): string {
  if (!fits(url)) return url;
  const cell = beginCell().storeRef(textCell(url));
  // Extras, a title, no picture, nothing more.
  if (title && fits(title)) cell.storeUint(0b1100, 4).storeRef(textCell(title));
  else cell.storeBit(false);
  return `https://${ownHost({ isTestnet })}${ownPrefixes.install}${toUrlSafe(cell.endCell().toBase64())}`;
}
