/*
 * Keeps the phones' documentation in step with the code: the paths in its iOS example must equal
 * what claimedPaths gives, in the same order.
 */
import { readFileSync } from 'node:fs';
import { expect, test } from 'vitest';
import { settings } from '../settings';
import { claimedPaths } from './linkForms';

// iOS claims no paths by itself: it takes those of the file that each host serves.
test('the page about phones has the files that let web links in, with the paths that the app reads', () => {
  const page = readFileSync('docs/phones.md', 'utf8');
  // The order of the JSON blocks on the page counts: Android first, then iOS.
  const [android, ios] = [...page.matchAll(/```json\n(.*?)```/gs)].map(([, file]) => JSON.parse(file!));
  expect(android[0].target.namespace).toBe('android_app');

  const listed = ios.applinks.details[0].components.map((component: { '/': string }) => component['/']);
  const pathsOn = (host: string) => {
    const { prefixes, paths } = claimedPaths(host);
    return [...prefixes.map((prefix) => `${prefix}*`), ...paths];
  };
  expect(listed).toEqual(pathsOn(settings.WEB_HOST));
  // A www host claims the four shared prefixes alone, and they lead the list.
  expect(listed.slice(0, 4)).toEqual(pathsOn(`www.${settings.WEB_HOST}`));
});
