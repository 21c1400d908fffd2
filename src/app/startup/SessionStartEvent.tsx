import { useEffect } from 'react';
import { MaestraEvent, trackMaestraEvent } from '@/core/analytics/marketing';
import { useAppState } from '@/core/appState/appStateAtom';
import { useNetwork } from '@/core/network';
import { useLanguage } from '@/i18n/language';

/** Tells the marketing service who is there, again whenever the wallets, the choice among them or the language change. */
export function SessionStartEvent() {
  const { addresses, selected } = useAppState();
  const { isTestnet } = useNetwork();
  const [language] = useLanguage();
  const count = addresses.length;
  const walletID = addresses[selected]?.address.toString();

  // biome-ignore lint/correctness/useExhaustiveDependencies: a further wallet starts a session too
  useEffect(() => {
    if (isTestnet || !walletID) return;
    trackMaestraEvent(MaestraEvent.SessionStart, { walletID, customFields: { language: language || 'en' } });
  }, [count, walletID, isTestnet, language]);
  return null;
}
