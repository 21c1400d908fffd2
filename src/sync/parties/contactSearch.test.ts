/*
 * Builds one small address book, turns it into entries once and runs each search against them.
 * Results are compared as lists of keys, so their order, that of the book, counts too.
 */
import { expect, test } from 'vitest';
import { Address } from '@/ton/address';
import { contactEntries, searchContacts } from './contactSearch';

const address = (byte: number, bounceable = true) =>
  new Address(0, new Uint8Array(32).fill(byte)).toString({ bounceable });
const lastName = (value: string) => [{ key: 'lastName', value }];
const [anna, boris, older] = [address(1), address(2), address(3, false)];

const entries = contactEntries({
  [address(1, false)]: { name: 'Anna, as she was' },
  [anna]: { name: 'Anna', fields: lastName('Karenina') },
  [boris]: { name: 'Boris', fields: [...lastName(''), { key: 'notes', value: 'Plumber' }] },
  [older]: { name: 'Hanna' },
  'no address': { name: 'Broken' },
});

// The key and the name are joined without a blank, which is why the end of Boris's address
// followed by "bor" finds him. A pasted address is cut to its middle, letters 2 to 44, which both
// forms share.
test.each([
  ['nothing, where an address in both forms is one row', '', [anna, boris, older, 'no address']],
  ['a name in any case', 'aNN', [anna, older]],
  ['a last name', 'a karen', [anna]],
  ['an address', boris.slice(10, 30).toUpperCase(), [boris]],
  ['a pasted address in its other form', ` ${address(3)}\n`, [older]],
  ['the end of an address and a name', `${boris.slice(-3)}bor`, [boris]],
  ['a name with the blanks around it', ' Boris ', [boris]],
  ['a note', 'plumber', []],
])('searching for %s', (_what, text, found) => {
  expect(searchContacts(entries, text)).toEqual(found);
});
