/*
 * Sorts a text by its form and hands it to the reader for that kind of link. A bare address is
 * tried first, then the scheme decides, and for web links the host and the path. Readers may throw
 * on malformed content, since resolveUrl catches that, logs it and returns null; an error result
 * is kept for links whose purpose is clear but whose content is faulty. Resolving can have side
 * effects: it may report a return strategy or set the dogs mark.
 */
import { parsePayLink } from '@/solana/payLink';
import { parseFriendlyAddress } from '@/ton/address';
import { captureError, errorText, warn } from '../log';
import type { SearchParams } from './campaign';
import { DOGS_INVITATION, setDogsRef } from './dogsRef';
import { isSecureUrl } from './isSecureUrl';
import { setLastReturnStrategy } from './lastReturnStrategy';
import {
  deepLinkTypes,
  ownHost,
  ownPrefixes,
  pagePaths,
  productSchemes,
  SOLANA_SCHEME,
  SupportedDomains,
  sharedPrefixes,
  TON_CONNECT_SCHEME,
  tonSchemes,
} from './linkForms';
import type { ResolvedUrl } from './resolvedUrl';
import { resolveInstallUrl } from './resolveInstallUrl';
import { type ParsedLink, readSeconds, resolveTransferUrl, restoreBase64 } from './resolveTransferUrl';
import { isWebUrl, parseUrl, resolveSearchParams, schemeOf } from './urls';

/**
 * What a text from outside asks for, or null when it is no link that the app knows. Never raises. The text may be
 * anybody's secret, so no error quotes it.
 *
 * A web app that is connected already brings the wallet to the front by a link that only says how to get back. `onReturn`
 * hears that.
 */
export function resolveUrl(text: string, isTestnet: boolean, onReturn = setLastReturnStrategy): ResolvedUrl | null {
  // An address alone is no URL, so it has to be tried before the parser refuses it.
  const friendly = parseFriendlyAddress(text);
  if (friendly) {
    return { type: 'transaction', ...friendly, comment: null, amount: null, payload: null, stateInit: null };
  }
  try {
    const url = parseUrl(text);
    if (!url) throw new Error('Invalid URL');
    const scheme = schemeOf(url);
    if (scheme === SOLANA_SCHEME) return resolveSolanaTransferUrl(text);
    // The parser lowers the host of web links alone.
    const host = url.host.toLowerCase();
    const link = { path: url.pathname, query: resolveSearchParams(url) };
    if (productSchemes.includes(scheme)) return host === 'nuvela' ? resolveNuvelaUrl(link) : null;
    if (tonSchemes.includes(scheme)) return resolveTonUrl(host, link);
    if (scheme === TON_CONNECT_SCHEME) return resolveTonConnectUrl(host, link.query);
    // The host includes a port, so a supported name with an unlisted port is not recognised.
    if (!isWebUrl(url) || !SupportedDomains.includes(host)) return null;
    return resolveWebUrl(link, host === ownHost({ isTestnet }), onReturn);
  } catch (error) {
    captureError(error, 'resolveUrl:parseUrl');
    warn(`resolveUrl error: ${errorText(error)}`);
    return null;
  }
}

function resolveTonUrl(host: string, link: ParsedLink): ResolvedUrl | null {
  if (!link.path.startsWith('/')) return null;
  const rest = link.path.slice(1);
  if (host === 'transfer') return resolveTransferUrl(link);
  if (host === 'connect') return signIn(rest, link.query);
  if (host !== 'tx') return null;
  // "A/12_h" gives address "A", lt "12" and hash "h". Without an underscore the hash is undefined
  // and the link is refused.
  const [address = '', id = ''] = rest.split('/');
  const [lt = '', hash] = id.split('_');
  if (hash === undefined) throw new Error('Invalid transaction link');
  return { type: 'tx', address: decodeURIComponent(address), lt, hash: decodeURIComponent(hash) };
}

function resolveWebUrl(link: ParsedLink, isOwnHost: boolean, onReturn: (strategy: string) => void): ResolvedUrl | null {
  const { query } = link;
  const path = link.path.toLowerCase();
  // Lower case serves for comparing only. Sessions, cells and ids are cut from the path as
  // written, since their case matters.
  const after = (prefix: string) => link.path.slice(prefix.length);

  if (path.startsWith(sharedPrefixes.transfer)) return resolveTransferUrl(link);
  if (path.startsWith(sharedPrefixes.connect)) return signIn(after(sharedPrefixes.connect), query);
  // This may stand anywhere in the path, so it goes before the test for "/nuvela":
  // "/nuvela/ton-connect" is a connection link.
  if (path.includes(sharedPrefixes.tonConnect)) {
    const request = connectRequest(query);
    if (!request && query.ret) onReturn(query.ret);
    return request;
  }
  if (path.startsWith(sharedPrefixes.nuvela)) return resolveNuvelaUrl(link);
  // Everything below depends on the network, so a link for the other one ends here.
  if (!isOwnHost) return null;

  if (path.startsWith(ownPrefixes.install)) return resolveInstallUrl(after(ownPrefixes.install));
  // The whole path must match: "/inapp/" with a slash at the end gives null.
  if (path === pagePaths.inApp || path === pagePaths.external) {
    const type = path === pagePaths.inApp ? 'in-app-url' : 'external-url';
    return query.url ? { type, url: decodeURIComponent(query.url) } : null;
  }
  if (path.startsWith(ownPrefixes.changelly)) {
    const transactionId = after(ownPrefixes.changelly);
    const { address } = query;
    return transactionId && address ? { type: 'changelly-transaction', transactionId, address } : null;
  }
  const type = deepLinkTypes.find((name) => path === `/${name}`);
  return type ? { type, query } : null;
}

function signIn(session: string, query: SearchParams): ResolvedUrl<'connect'> {
  // With several endpoints in different case the last wins: "endpoint=a&ENDPOINT=b" gives "b".
  const endpoint = Object.entries(query).findLast(([key]) => key.toLowerCase() === 'endpoint')?.[1];
  return { type: 'connect', session, endpoint: endpoint ?? null };
}

const connectRequest = (query: SearchParams): ResolvedUrl<'tonconnect'> | null =>
  query.r && query.v && query.id ? { type: 'tonconnect', query } : null;

function resolveTonConnectUrl(host: string, query: SearchParams): ResolvedUrl | null {
  const { message, from, validUntil, to } = query;
  // If one of the four is missing or empty, the link can still count as a connection request.
  if (host !== 'sendtransaction' || !message || !from || !validUntil || !to) return connectRequest(query);
  return {
    type: 'tonconnect-request',
    query: {
      validUntil: readSeconds(decodeURIComponent(validUntil)),
      from: decodeURIComponent(from),
      to: decodeURIComponent(to),
      message: restoreBase64(decodeURIComponent(message)),
    },
  };
}

/** What follows the first `mark` in a text. Empty without one. */
function textAfter(text: string, mark: string): string {
  const at = text.indexOf(mark);
  return at < 0 ? '' : text.slice(at + mark.length);
}

function resolveNuvelaUrl({ path, query }: ParsedLink): ResolvedUrl {
  // Comes before the test of `query.path`, so a "path" key on the transactions page stays in its
  // query.
  if (textAfter(path.toLowerCase(), 'nuvela/') === 'transactions') return { type: 'nuvela-transactions', query };
  if (query.path) {
    // A copy, so that deleting "path" leaves the caller's query whole. Without a prototype, even a
    // key named "__proto__" is an ordinary entry.
    const others: Record<string, string> = Object.assign(Object.create(null), query);
    delete others.path;
    return { type: 'nuvela-path', path: decodeURIComponent(query.path), query: others };
  }
  // Must precede the shorter "/nuvela/i", which also begins "/nuvela/invite". With an empty id the
  // path falls through, has no "nuvela/i/" either, and becomes an error.
  const inviteId = path.startsWith('/nuvela/invite') && textAfter(path, 'nuvela/invite/');
  if (inviteId) return { type: 'nuvela-invite', inviteId };
  const invitationId = path.startsWith('/nuvela/i') && textAfter(path, 'nuvela/i/');
  if (!invitationId) return { type: 'error', error: 'InvalidNuvelaPath' };
  // Set on each invitation, true or false, so a later one replaces the mark of an earlier one.
  setDogsRef(invitationId === DOGS_INVITATION);
  return { type: 'nuvela-invitation', invitationId };
}

function resolveSolanaTransferUrl(text: string): ResolvedUrl<'solana-transfer' | 'error'> {
  const request = parsePayLink(text);
  // A request that names a link to fetch must pass isSecureUrl; one without a link needs no such
  // test.
  return request && (!('link' in request) || isSecureUrl(request.link))
    ? { type: 'solana-transfer', request }
    : { type: 'error', error: 'InvalidSolanaTransferUrl' };
}
