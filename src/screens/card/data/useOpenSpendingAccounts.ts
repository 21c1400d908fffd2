import { useSelectedAccount } from '@/core/appState/appStateAtom';
import { useAppMode } from '@/core/preferences/appMode';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { useOpenCardPage } from './openCardPage';
import { useReadiness } from './readiness';

/** Leads from the settings to the selected wallet's home in cards mode, or to the landing. */
export function useOpenSpendingAccounts(): () => void {
  const address = useSelectedAccount()?.address;
  const isReady = useReadiness(address).forActions;
  const [, setIsWallet] = useAppMode(address);
  const { navigateAndReplaceHome } = useTypedNavigation();
  const openCardPage = useOpenCardPage();
  return () => {
    if (!isReady) return openCardPage({ type: 'accounts' }, { isReady });
    setIsWallet(false);
    navigateAndReplaceHome();
  };
}
