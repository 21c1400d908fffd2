/*
 * Runs `newVersionUrl` over pairs of running and published versions, with links that may and may
 * not be opened.
 */
import { expect, test } from 'vitest';
import { newVersionUrl } from './appVersions';

const url = 'https://store.invalid/app';

test.each([
  ['1.9', { latest: '1.9' }, null],
  ['1.9', { latest: '1.10' }, { url, isCritical: false }],
  ['1.10', { latest: '1.9.9' }, null],
  ['2', { latest: '2.0.0' }, null],
  ['2.0', { latest: '2.0.1', critical: '2.0' }, { url, isCritical: false }],
  ['2.0', { latest: '2.0.1', critical: '2.0.1' }, { url, isCritical: true }],
  ['2.0', { latest: 'soon' }, null],
  ['2.0', { latest: '3', url: 'market://details?id=app' }, { url: 'market://details?id=app', isCritical: false }],
  ['2.0', { latest: '3', url: 'javascript:alert(1)' }, null],
])('%s with %j', (running, entry, expected) => {
  // A row overrides these values. Nothing is older than 0, so only a row with its own `critical`
  // can force an update; the 99s would show if the other platform were read.
  const android = { critical: '0', url, ...entry };
  const ios = { critical: '99', latest: '99', url };
  expect(newVersionUrl({ ios, android, createdAt: 0, updatedAt: 0 }, running)).toEqual(expected);
});
