import { createContext, type ReactNode, use } from 'react';
import { captureError } from '@/core/log';
import { type Network, useNetwork } from '@/core/network';
import type { Address } from '@/ton/address';
import type { Edit } from '../shared/AutomergeValue';
import { useCloudValue } from '../shared/useCloudValue';
import {
  type AddressBook,
  type AddressBookContact,
  allow,
  deny,
  dropContact,
  findContact,
  isDenied,
  putContact,
} from './contacts';

/**
 * The selected wallet's address book. Addresses may be given in any form; one address is one contact.
 *
 * Changes show at once. Their promises end when the service has them, and raise an error for text that is no address.
 */
export interface AddressBookContext {
  state: Readonly<AddressBook>;
  /** Before that, nobody knows whether the book is empty. */
  isRead: boolean;
  update: (edit: Edit<AddressBook>) => Promise<void>;
  /** Null for a stranger. */
  asContact: (address: string | null | undefined) => AddressBookContact | null;
  isDenyAddress: (address: Address | string | null | undefined) => boolean;
  addToDenyList: (address: Address | string, reason?: string) => Promise<void>;
  removeFromDenyList: (address: Address | string) => Promise<void>;
  /** Adds a contact or changes it: given fields replace those with the same key; without a list, all of them go. */
  setContact: (address: string, contact: AddressBookContact) => Promise<void>;
  removeContact: (address: string) => Promise<void>;
}

const Context = createContext<AddressBookContext | null>(null);

export function useAddressBookContext(): AddressBookContext {
  const addressBook = use(Context);
  if (!addressBook) throw new Error('useAddressBookContext must be used within a AddressBookLoader');
  return addressBook;
}

function initialise(book: AddressBook): void {
  book.denyList = {};
  book.contacts = {};
  book.fields = {};
}

/** The whole document and its updater, without the rules that the operations of the context keep. */
export const useAddressBook = () => useCloudValue<AddressBook>('addressbook-v1', initialise);

/** Gives everything below it the address book of the selected wallet. */
export function AddressBookLoader({ children }: { children: ReactNode }) {
  const network = useNetwork();
  const [state, update, isRead] = useAddressBook();
  const addressBook: AddressBookContext = {
    state,
    isRead,
    update,
    asContact: (address) => (address ? contactOrNull(state, address, network) : null),
    isDenyAddress: (address) => !!address && isDeniedAddress(state, address, network),
    addToDenyList: (address, reason = 'spam') => update((book) => deny(book, address, reason, network)),
    removeFromDenyList: (address) => update((book) => allow(book, address, network)),
    setContact: (address, contact) => update((book) => putContact(book, address, contact, network)),
    removeContact: (address) => update((book) => dropContact(book, address, network)),
  };
  return <Context value={addressBook}>{children}</Context>;
}

// Rows ask while they are drawn, so neither raises an error.

const unreadable = new Set<string>();

function contactOrNull(book: AddressBook, address: string, network: Network): AddressBookContact | null {
  try {
    return findContact(book, address, network);
  } catch (error) {
    if (!unreadable.has(address)) captureError(error, 'AddressBookContext:asContact');
    unreadable.add(address);
    return null;
  }
}

function isDeniedAddress(book: AddressBook, address: Address | string, network: Network): boolean {
  try {
    return isDenied(book, address, network);
  } catch {
    return false;
  }
}
