/*
 * Checks which links `resolveLink` rewrites, passes on unchanged or refuses.
 */
import { expect, test } from 'vitest';
import { settings } from '@/core/settings';
import { resolveLink } from './resolveLink';

test('a picture link loads from the web or through the gateway, or not at all', () => {
  expect(resolveLink('ipfs://bafy/1.png')).toBe(`${settings.IPFS_GATEWAY_URL}bafy/1.png`);
  expect(resolveLink('https://example.org/a b.png')).toBe('https://example.org/a b.png');
  // The first doesn't parse as a URL; the other two do, and are refused for their scheme.
  for (const text of ['no link', 'blurhash:/x', 'thumbhash:/x']) expect(resolveLink(text)).toBeUndefined();
});
