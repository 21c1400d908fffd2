import { extractDomain } from '@/core/links/domains';
import type { ConnectQuery } from '@/navigation/params/tonconnect';
import { getAppManifest } from '@/sync/tonconnect/appManifest';
import { isConnectable } from '@/sync/tonconnect/isOwnSite';
import { isUnanswered } from '@/ton/client/http';
import { type AppManifest, isValidDappDomain } from '@/tonconnect/manifest';
import {
  type ConnectRequest,
  checkProtocolVersionCapability,
  connectRequestCodec,
  isHexString,
  verifyConnectRequest,
} from '@/tonconnect/protocol';

export type HandledLink = { clientSessionId: string } & (
  | { type: 'handled'; request: ConnectRequest; manifest: AppManifest | null }
  /** It lies on no proper domain, or its host has none to give. */
  | { type: 'invalid-manifest' }
  | { type: 'unreachable' }
);

/** To whom a link's answer goes. */
export const clientIdOf = ({ id = '' }: ConnectQuery) => (isHexString(id) && id.length === 64 ? id : undefined);

/** Undefined for a malformed one. */
export function requestIn({ r = '' }: ConnectQuery): ConnectRequest | undefined {
  try {
    return connectRequestCodec.safeParse(parseRequest(r)).data;
  } catch {
    return undefined;
  }
}

/** Reads a connect link and loads its manifest, which is null for an app that no link connects. Raises for a malformed link. */
export async function handleConnectDeeplink(query: ConnectQuery, page?: string): Promise<HandledLink> {
  const request = requestIn(query);
  if (!request) throw new Error('Invalid request');
  const clientSessionId = clientIdOf(query);
  if (!clientSessionId) throw new Error('Invalid clientSessionId');
  if (!isValidDappDomain(extractDomain(request.manifestUrl))) return { type: 'invalid-manifest', clientSessionId };
  checkProtocolVersionCapability(Number(query.v));
  verifyConnectRequest(request);

  try {
    const manifest = await getAppManifest(request.manifestUrl, ({ url }) => isConnectable(url, page));
    return { type: 'handled', clientSessionId, request, manifest: manifest === 'unfit' ? null : manifest };
  } catch (error) {
    return { type: isUnanswered(error) ? 'unreachable' : 'invalid-manifest', clientSessionId };
  }
}

/** Some apps encode it twice. Decoding one that needs none would corrupt each "%" in it. */
function parseRequest(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch {
    return JSON.parse(decodeURIComponent(text));
  }
}
