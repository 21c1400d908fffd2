/*
 * Calls the operations of the address book on plain objects first, then on two copies of a
 * synchronised document. The operations change the book in place, so each case builds its own and
 * looks at the keys that are left in it. One address in several spellings runs through everything,
 * because the spelling given and the key stored may differ.
 */
import { expect, test } from 'vitest';
import { Address } from '@/ton/address';
import { AutomergeValue } from '../shared/AutomergeValue';
import { type AddressBook, allow, deny, dropContact, findContact, isDenied, putContact } from './contacts';

const mainnet = { isTestnet: false };
const address = new Address(0, new Uint8Array(32).fill(7));
const [bounceable, nonBounceable, raw] = [
  address.toString(),
  address.toString({ bounceable: false }),
  address.toRawString(),
];
const note = (value: string) => ({ key: 'notes', value });
const lastName = (value: string) => ({ key: 'lastName', value });

const book = (contacts: AddressBook['contacts'] = {}): AddressBook => ({ contacts, denyList: {}, fields: {} });

test.each([
  [bounceable, bounceable],
  [nonBounceable, nonBounceable],
  [raw, bounceable],
])('%s finds, changes and removes the contact, whatever it stands under', (form) => {
  // A known contact keeps the key it has: when it stands under the older form, putContact changes
  // it there and makes no second entry under the bounceable one.
  for (const stored of [bounceable, nonBounceable]) {
    const one = book({ [stored]: { name: 'Anna' } });
    expect(findContact(one, form, mainnet)).toEqual({ name: 'Anna' });
    putContact(one, form, { name: 'Anne', fields: [] }, mainnet);
    expect(one.contacts).toEqual({ [stored]: { name: 'Anne', fields: [] } });
    dropContact(one, form, mainnet);
    expect(one.contacts).toEqual({});
  }

  // With nothing stored, even the non-bounceable form ends up under the bounceable key. The same
  // address on testnet gives a text with another flag, hence another key, and finds nobody.
  const one = book();
  putContact(one, form, { name: 'Anna' }, mainnet);
  expect(one.contacts).toEqual({ [bounceable]: { name: 'Anna' } });
  expect(findContact(one, form, { isTestnet: true })).toBeNull();

  // Unlike contacts, denied addresses have no older form to fall back on: each spelling is turned
  // into the bounceable key, both for writing and for asking.
  deny(one, form, 'spam', mainnet);
  expect([bounceable, nonBounceable, raw, address].map((each) => isDenied(one, each, mainnet))).toEqual(
    Array(4).fill(true),
  );
  expect(one.denyList).toEqual({ [bounceable]: { reason: 'spam' } });
  allow(one, address, mainnet);
  expect(one.denyList).toEqual({});
});

// Columns are the rule, the stored fields, the given ones and the result. In the first row note 1
// enters the map first, then last name 2, then note 3 under the key that note 1 has; a map keeps
// the place of a key whose value changes, so note 3 comes out first. An empty list changes
// nothing, while undefined clears all.
test.each([
  ['keep their place', [note('1')], [lastName('2'), note('3')], [note('3'), lastName('2')]],
  ['stay when others are given', [note('1'), lastName('2')], [note('3')], [note('3'), lastName('2')]],
  ['stay when none are given', [note('1')], [], [note('1')]],
  ['go without a list', [note('1')], undefined, []],
  ['come to a contact that had none', undefined, [note('1')], [note('1')]],
])('fields of a known contact %s', (_rule, stored, given, expected) => {
  const one = book({ [bounceable]: { name: 'Anna', fields: stored } });
  putContact(one, raw, { name: 'Anne', fields: given }, mainnet);
  expect(one.contacts).toEqual({ [bounceable]: { name: 'Anne', fields: expected } });
});

test('what two devices change at once is kept', () => {
  const first = AutomergeValue.fromEmpty<AddressBook>((empty) => Object.assign(empty, book()));
  first.update((one) => putContact(one, raw, { name: 'Anna', fields: [note('1'), lastName('2')] }, mainnet));
  // The second copy starts from the saved first one, so both share the history up to here and what
  // follows happens side by side.
  const second = AutomergeValue.fromExisting<AddressBook>(first.save());

  first.update((one) => putContact(one, bounceable, { name: 'Anne', fields: [note('3')] }, mainnet));
  first.update((one) => deny(one, address, 'spam', mainnet));
  second.update((one) => putContact(one, nonBounceable, { name: 'Anna', fields: [lastName('4')] }, mainnet));
  // After this the first copy holds both sets of changes, and applying it to the second must bring
  // that one to the same result. The note and the name come from the first, the last name from the
  // second.
  first.apply(second);
  second.apply(first);
  const merged = {
    contacts: { [bounceable]: { name: 'Anne', fields: [note('3'), lastName('4')] } },
    denyList: { [bounceable]: { reason: 'spam' } },
    fields: {},
  };
  expect([first.getDoc(), second.getDoc()]).toEqual([merged, merged]);
});
