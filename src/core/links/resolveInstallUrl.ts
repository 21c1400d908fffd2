import { utf8 } from '@/ton/bytes';
import type { Slice } from '@/ton/cell/Slice';
import { isLocalServer } from './isSecureUrl';
import type { ResolvedUrl } from './resolvedUrl';
import { readCell } from './resolveTransferUrl';
import { parseUrl } from './urls';

/** Reads the bag of cells that names a web app to install. Raises when it is laid out otherwise, or names no safe host. */
export function resolveInstallUrl(base64: string): ResolvedUrl<'install'> {
  const app = readAppCell(base64);
  const url = app && parseUrl(app.url);
  if (!url || !(isLocalServer(url) || (url.protocol === 'https:' && isDomainName(url.hostname)))) {
    throw new Error('Invalid endpoint');
  }
  return { type: 'install', ...app };
}

function readAppCell(base64: string): Omit<ResolvedUrl<'install'>, 'type'> | null {
  try {
    const slice = readCell(base64).beginParse();
    const url = loadText(slice);
    const hasExtras = slice.loadBit();
    const title = hasExtras && slice.loadBit() ? loadText(slice) : '';
    const customImage = hasExtras && slice.loadBit() ? { url: loadText(slice), blurhash: loadText(slice) } : null;
    const hasMore = hasExtras && slice.loadBit();
    if (!hasMore) slice.endParse();
    return { url, customTitle: title.trim() ? title : null, customImage };
  } catch {
    return null;
  }
}

/** Each text fills one cell of its own. */
function loadText(slice: Slice): string {
  const text = slice.loadRef().beginParse();
  if (text.remainingBits % 8 !== 0) throw new Error('No text');
  return utf8.decode(text.loadBytes(text.remainingBits / 8));
}

/** The URL parser has turned a Unicode name into labels that begin with "xn--". */
function isDomainName(host: string): boolean {
  const labels = host.split('.');
  const isLabel = (label: string) => /^(?!xn--)[a-z\d]([a-z\d-]{0,61}[a-z\d])?$/.test(label);
  return labels.length >= 2 && labels.every(isLabel) && !/^\d+$/.test(labels.at(-1)!);
}
