import { useRoute } from '@react-navigation/native';
import { useEffect } from 'react';
import { type ScreenAccount, useScreenAccount } from '@/core/appState/useScreenAccount';
import { closeScreen } from '@/navigation/navigate';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { useIsLedgerRoute } from '@/navigation/useIsLedgerRoute';

/**
 * The account that the screen works for. A hardware wallet's route never works for a software wallet: without its own account
 * the screen closes.
 */
export function useAccountOrLeave(): ScreenAccount | null {
  const { base } = useTypedNavigation();
  const { key } = useRoute();
  const isLedgerRoute = useIsLedgerRoute();
  const inUse = useScreenAccount();
  const account = isLedgerRoute && !inUse?.isLedger ? null : inUse;
  const isMissing = !account;
  useEffect(() => {
    if (isMissing) closeScreen(base, key);
  }, [isMissing, base, key]);
  return account;
}
