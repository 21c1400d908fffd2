import { useEffect } from 'react';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { type ScreenAccount, useScreenAccount } from '../../ledger/data/useScreenAccount';

/** The account that the screen works for. A hardware wallet's route may have none: then the screen closes. */
export function useAccountOrLeave(): ScreenAccount | null {
  const { goBack } = useTypedNavigation();
  const account = useScreenAccount();
  const isMissing = !account;
  useEffect(() => {
    if (isMissing) goBack();
  }, [isMissing, goBack]);
  return account;
}
