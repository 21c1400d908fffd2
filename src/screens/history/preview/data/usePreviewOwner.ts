import { useState } from 'react';
import type { Address } from '@/ton/address';
import { useScreenAccount } from '../../../ledger/data/useScreenAccount';

/** The wallet whose transfer the screen shows: the one in use when it opened. */
export function usePreviewOwner(): Address {
  const [account] = useState(useScreenAccount());
  if (!account) throw new Error('No active account');
  return account.address;
}
