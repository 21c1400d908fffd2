import { useState } from 'react';
import { useAccountOfKind, useScreenAccount } from '@/core/appState/useScreenAccount';
import type { Address } from '@/ton/address';

/** The wallet whose transfer the screen shows: the one in use when it opened. */
export function usePreviewOwner(): Address {
  const ofRoute = useScreenAccount();
  // A hardware wallet's transfer can outlast its account on this phone.
  const ofPhone = useAccountOfKind(false);
  const [account] = useState(ofRoute ?? ofPhone);
  if (!account) throw new Error('No active account');
  return account.address;
}
