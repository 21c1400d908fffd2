import { useAccountLite } from '@/sync/chain/accountLite';
import { LoadingNote } from '@/ui/feedback/WaitNote';
import type { OwnerProps } from './BlockList';

/** Says why there are bars in place of amounts, on a phone that has never read the account. */
export const UnreadNote = ({ address }: OwnerProps) => (useAccountLite(address) ? null : <LoadingNote />);
