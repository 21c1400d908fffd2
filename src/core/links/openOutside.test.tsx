/*
 * Checks which links leave the app, with the system's opener replaced by a spy. The same spy then
 * shows that a return strategy may lead to a web page but not into another payment.
 */
import { Linking } from 'react-native';
import { beforeEach, expect, it, vi } from 'vitest';
import { applyReturnStrategy } from './applyReturnStrategy';
import { SupportedDomains } from './linkForms';
import { openOutside } from './openOutside';

const openURL = vi.spyOn(Linking, 'openURL');
// Forgets earlier calls, since the tests compare the whole list, and the rejection that one test
// sets.
beforeEach(() => void openURL.mockReset().mockResolvedValue(undefined));

it.each(['https://example.org/a?b=c#d', 'market://details?id=wallet', 'tg://resolve?domain=a', 'mailto:a@example.org'])(
  'opens %s',
  async (url) => {
    expect(await openOutside(url)).toBe(true);
    expect(openURL.mock.calls).toEqual([[url]]);
  },
);

// The parser drops leading blanks and control characters, and line breaks anywhere, so those
// spellings become "javascript:". It keeps a no-break space, which leaves no URL at all.
it.each([
  '',
  'example.org',
  '//example.org',
  'https://',
  'javascript:alert(1)',
  'JavaScript:alert(1)',
  ' \t\n\u0001javascript:alert(1)',
  '\u00a0javascript:alert(1)',
  'java\nscript:alert(1)',
  'data:text/html,hello',
  'blob:https://example.org/1',
  'FILE:///etc/hosts',
  'content://contacts/1',
  'intent://scan/#Intent;end',
  'quillon://nuvela',
  ' Quillon-Test://nuvela',
])('refuses %j', async (url) => {
  expect(await openOutside(url)).toBe(false);
  expect(openURL).not.toHaveBeenCalled();
});

it('says when nothing opens the link', async () => {
  openURL.mockRejectedValue(new Error('No activity found'));
  expect(await openOutside('tg://resolve')).toBe(false);
});

it('leads from a payment back to a web app, and to no other payment', () => {
  for (const link of [
    'ton://transfer/a',
    ' TON://transfer/a',
    'solana:a?amount=1',
    'tc://?v=2',
    ...SupportedDomains.map((host) => `https://${host.toUpperCase()}/transfer/a`),
  ]) {
    applyReturnStrategy(encodeURIComponent(link));
  }
  expect(openURL).not.toHaveBeenCalled();
  // The link has escapes of its own. Decoding the bare form once more would turn "%26" into "&"
  // and cut "next" short.
  const link = 'https://example.org/a?next=%2Fb%3Fc%3Dd%26e%3D100%25';
  for (const strategy of [encodeURIComponent(link), link]) applyReturnStrategy(strategy);
  expect(openURL.mock.calls).toEqual([[link], [link]]);
});
