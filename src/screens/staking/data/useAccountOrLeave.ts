import { useRoute } from '@react-navigation/native';
import { useEffect } from 'react';
import { type ScreenAccount, useScreenAccount } from '@/core/appState/useScreenAccount';
import { closeScreen } from '@/navigation/navigate';
import { useTypedNavigation } from '@/navigation/typedNavigation';

/** The account that the screen works for. A hardware wallet's route may have none: then the screen closes. */
export function useAccountOrLeave(): ScreenAccount | null {
  const { base } = useTypedNavigation();
  const { key } = useRoute();
  const account = useScreenAccount();
  const isMissing = !account;
  useEffect(() => {
    if (isMissing) closeScreen(base, key);
  }, [isMissing, base, key]);
  return account;
}
