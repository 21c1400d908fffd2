import type { Address } from '@/ton/address';
import { useAddressBookContext } from './AddressBookLoader';

/** The contact that stands for an address, in whatever form; null for a stranger. */
export const useContact = (address: string | null | undefined) => useAddressBookContext().asContact(address);

/** By friendly address. */
export const useContacts = () => useAddressBookContext().state.contacts;

export const useSetContact = () => useAddressBookContext().setContact;

export const useRemoveContact = () => useAddressBookContext().removeContact;

/** Whether the user has put an address on the deny list. */
export const useDenyAddress = (address: Address | string | null | undefined) =>
  useAddressBookContext().isDenyAddress(address);

export const useAddToDenyList = () => useAddressBookContext().addToDenyList;

export const useRemoveFromDenyList = () => useAddressBookContext().removeFromDenyList;

/** By bounceable friendly address. */
export const useDenyList = () => useAddressBookContext().state.denyList;

/** Label of a contact's field other than the notes and the last name, which name themselves. No such field has one. */
export const useContactField = (_key: string): string => '';
