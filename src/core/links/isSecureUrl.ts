import { isLocalBuild } from '../settings';
import { parseUrl } from './urls';

/** An https address. The local build, whose servers have no certificates, also takes http on 127.0.0.1. */
export function isSecureUrl(text: string): boolean {
  const url = parseUrl(text);
  return !!url && (url.protocol === 'https:' || isLocalServer(url));
}

export const isLocalServer = ({ protocol, hostname }: URL): boolean =>
  isLocalBuild && protocol === 'http:' && hostname === '127.0.0.1';
