/*
 * Checks that the reduced link keeps the campaign but drops session keys, amounts and addresses;
 * `URLSearchParams` writes the campaign's space back as `+`.
 */
import { expect, test } from 'vitest';
import { linkSource } from './linkSource';

test.each([
  [null, 'none'],
  ['no link', 'unknown'],
  [
    'https://quillon.invalid/transfer/EQabc?amount=5&campaignId=a%20b#x',
    'https://quillon.invalid/transfer?campaignId=a+b',
  ],
  ['tc://?v=2&id=session&r=secret', 'tc://'],
  ['quillon://connect/session-key?endpoint=x', 'quillon://connect'],
])('analytics hear of the link %s only as %s', (link, source) => {
  expect(linkSource(link)).toBe(source);
});
