import { useEffect, useState } from 'react';
import { useScreenAccount } from '@/core/appState/useScreenAccount';
import { useAppVisible } from '@/core/lifecycle/useAppVisible';
import { currentLanguage } from '@/i18n/language';
import { notifications } from '@/platform/outside/notifications';
import { usePrimaryCurrency } from '@/sync/prices/primaryCurrency';
import { useTheme } from '@/ui/theme/ThemeProvider';
import type { PageContext } from './pageAddress';

/** Null until the notification permission is read, or the page would load twice. The wallet stays the one of the opening. */
export function usePageContext(): PageContext | null {
  const [address] = useState(useScreenAccount()?.addressString);
  const [lang] = useState(currentLanguage);
  const [currency] = usePrimaryCurrency();
  const themeStyle = useTheme().style;
  const [pushNotifications, setGranted] = useState<boolean>();

  // It is given in the system's settings.
  const isAway = useAppVisible() !== 'active' && pushNotifications !== undefined;
  useEffect(() => {
    if (isAway) return;
    notifications.getPermission().then(
      (permission) => setGranted(permission === 'granted'),
      () => setGranted((known) => known ?? false),
    );
  }, [isAway]);

  return pushNotifications === undefined ? null : { address, lang, currency, themeStyle, pushNotifications };
}
