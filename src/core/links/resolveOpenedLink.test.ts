/*
 * Separates links that must report an error from those that may stay silent, all on the main
 * network.
 */
import { expect, test } from 'vitest';
import { resolveOpenedLink } from './resolveOpenedLink';

const web = 'https://quillon.test';

test.each([
  `${web}/app/te6ccgEB`,
  `${web}/inapp`,
  `${web}/changelly/transaction/Order1`,
  'https://sandbox.quillon.test/send',
  'ton://transfer',
  'ton://tx/%/1_a',
  'tc://sendtransaction?message=a&from=b&to=c',
])('%s was meant to open something', (link) => expect(resolveOpenedLink(link, false)).toMatchObject({ type: 'error' }));

test.each([
  'quillon://',
  'ton://',
  'tc://?ret=back',
  `${web}/ton-connect?ret=back`,
  `${web}/blog`,
  'https://a.test/send',
])('%s only brings the app to the front', (link) => expect(resolveOpenedLink(link, false)).toBeNull());
