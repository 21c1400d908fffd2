import { useAppMode } from '@/core/preferences/appMode';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import type { Address } from '@/ton/address';
import { useOpenCardPage } from './openCardPage';
import { useReadiness } from './readiness';

/** The way from the settings to a wallet's card accounts: home in cards mode, or the landing before the enrolment. */
export function useAccountsAction(address: Address | undefined): () => void {
  const { navigateAndReplaceHome } = useTypedNavigation();
  const [, setWalletMode] = useAppMode(address);
  const isReady = useReadiness(address).forActions;
  const openPage = useOpenCardPage();
  return () => {
    if (!isReady) return openPage({ type: 'accounts' }, { isReady });
    setWalletMode(false);
    navigateAndReplaceHome();
  };
}
