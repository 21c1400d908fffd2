import type { Network } from '@/core/network';
import { Address } from '@/ton/address';

export interface ContactField {
  key: string;
  value: string;
}

export interface AddressBookContact {
  name: string;
  fields?: ContactField[];
}

interface DenyEntry {
  reason: string;
}

/** Whom the user knows, and whom not to hear of. Keys are friendly addresses in the form of the network. */
export interface AddressBook {
  contacts: Record<string, AddressBookContact>;
  /** By bounceable address. */
  denyList: Record<string, DenyEntry>;
  /** Always empty, but part of every stored book. */
  fields: Record<string, never>;
}

type Contacts = AddressBook['contacts'];

/** Raises an error for text that is no address, and so does everything below. */
function friendly(address: Address | string, { isTestnet }: Network, bounceable = true): string {
  const parsed = typeof address === 'string' ? Address.parse(address) : address;
  return parsed.toString({ testOnly: isTestnet, bounceable });
}

/** Older contacts may stand under the non-bounceable form of their address. */
function contactKey(contacts: Contacts, address: string, network: Network): string {
  const [key, olderKey] = [friendly(address, network), friendly(address, network, false)];
  return !contacts[key] && contacts[olderKey] ? olderKey : key;
}

export function findContact({ contacts }: AddressBook, address: string, network: Network): AddressBookContact | null {
  const contact = contacts[contactKey(contacts, address, network)];
  if (!contact?.fields) return contact ?? null;
  const fields = withFields([], contact.fields);
  return fields.length === contact.fields.length ? contact : { ...contact, fields };
}

/**
 * Adds a contact, or changes the one that stands for the address. Of a known one, given fields replace those with the
 * same key and the others stay; without a list of fields, all of them go.
 */
export function putContact(
  { contacts }: AddressBook,
  address: string,
  { name, fields }: AddressBookContact,
  network: Network,
): void {
  const key = contactKey(contacts, address, network);
  const known = contacts[key];
  if (known) Object.assign(known, { name, fields: fields ? withFields(known.fields ?? [], fields) : [] });
  else contacts[key] = { name, fields };
}

export function dropContact({ contacts }: AddressBook, address: string, network: Network): void {
  for (const bounceable of [true, false]) delete contacts[friendly(address, network, bounceable)];
}

export const isDenied = ({ denyList }: AddressBook, address: Address | string, network: Network): boolean =>
  friendly(address, network) in denyList;

export function deny({ denyList }: AddressBook, address: Address | string, reason: string, network: Network): void {
  denyList[friendly(address, network)] = { reason };
}

export function allow({ denyList }: AddressBook, address: Address | string, network: Network): void {
  delete denyList[friendly(address, network)];
}

/** Each key stands once. A merge may have left it twice, when two devices added it. */
const withFields = (known: readonly ContactField[], given: readonly ContactField[]): ContactField[] => [
  ...new Map([...known, ...given].map((field) => [field.key, field])).values(),
];
