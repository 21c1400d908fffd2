import { parseAddress, parseFriendlyAddress } from '@/ton/address';
import type { AddressBookContact } from './contacts';

/** With the last name, for those who have one. */
export function fullName({ name, fields }: AddressBookContact): string {
  const lastName = fields?.find(({ key }) => key === 'lastName')?.value;
  return lastName ? `${name} ${lastName}` : name;
}

export interface ContactEntry {
  /** What the address book keeps it under. */
  key: string;
  name: string;
  /** In lower case. */
  searchable: string;
}

/** In the book's order. An address that is kept in both forms is one entry: the bounceable one, which all screens show. */
export function contactEntries(contacts: Readonly<Record<string, AddressBookContact>>): ContactEntry[] {
  return Object.entries(contacts)
    .filter(([key]) => {
      const parsed = parseFriendlyAddress(key);
      return !parsed || parsed.isBounceable || !contacts[parsed.address.toString({ testOnly: parsed.isTestOnly })];
    })
    .map(([key, contact]) => {
      const name = fullName(contact);
      return { key, name, searchable: `${key}${name}`.toLowerCase() };
    });
}

/**
 * What to look for among searchable texts. An address is found in all its forms, which have their middle in common. Phones
 * put a blank behind a word that they complete.
 */
export function wantedText(typed: string): string {
  const text = typed.trim();
  return (parseAddress(text)?.toString().slice(2, 45) ?? text).toLowerCase();
}

/** The keys of those whose address or name holds the text. */
export function searchContacts(entries: readonly ContactEntry[], text: string): string[] {
  const wanted = wantedText(text);
  return entries.filter(({ searchable }) => searchable.includes(wanted)).map(({ key }) => key);
}
