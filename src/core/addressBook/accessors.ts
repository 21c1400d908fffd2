import type { Address } from '@/ton/address';
import { useAddressBookContext } from './AddressBookLoader';

/** The contact that stands for an address, in whatever form; null for a stranger. */
export const useContact = (address: string | null | undefined) => useAddressBookContext().asContact(address);

/** By friendly address. */
export const useContacts = () => useAddressBookContext().state.contacts;

/** Whether the user has put an address on his deny list. */
export const useDenyAddress = (address: Address | string | null | undefined) =>
  useAddressBookContext().isDenyAddress(address);

export const useAddToDenyList = () => useAddressBookContext().addToDenyList;
