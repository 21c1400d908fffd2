/*
 * Checks `isOwnSite` against a table of addresses, each with the expected answer. The accepted
 * rows vary scheme, port, case, subdomain and trailing dots; the refused ones hold the name where
 * it isn't the host's own ending.
 */
import { expect, test } from 'vitest';
import { settings } from '@/core/settings';
import { isOwnSite } from './isOwnSite';

/**
 * Without its scheme, as a manifest's `url` may be.
 */
const { host } = new URL(settings.NUVELA_URL);

test.each([
  [settings.NUVELA_URL, true],
  [settings.NUVELA_STAGE_URL, true],
  [settings.SERVICE_URL, true],
  [`${host}/cards`, true],
  ['https://quillon.test', true],
  ['https://www.Quillon.test../about', true],
  ['http://quillon.test:8443', true],
  ['https://pay.quillon.test', true],
  ['https://ｑuillon。test', true],
  ['https://user@quillon.test', true],
  ['https://myquillon.test', false],
  ['https://quillon.test.evil.test', false],
  ['https://quillon.test@evil.test', false],
  ['https://evil.test/quillon.test', false],
  // Its "i" has no dot.
  ['https://quıllon.test', false],
  // Sample app, on the same machine.
  ['http://127.0.0.1:4403', false],
  ['', false],
])('%j is one of our own sites: %s', (url, isOwn) => {
  expect(isOwnSite(url)).toBe(isOwn);
});
