import type { ComponentProps } from 'react';
import { useAddressBookContext } from '@/sync/parties/AddressBookLoader';
import { Loading } from '@/ui/feedback/Loading';
import { Introduction } from './Introduction';

/** Says that a list of the address book is empty, once the book has been read. */
export const EmptyBook = (introduction: ComponentProps<typeof Introduction>) =>
  useAddressBookContext().isRead ? <Introduction {...introduction} /> : <Loading />;
