import { useEffect, useState } from 'react';
import { useScreenAccount } from '@/core/appState/useScreenAccount';
import { currentLanguage } from '@/i18n/language';
import { notifications } from '@/platform/outside/notifications';
import { usePrimaryCurrency } from '@/sync/prices/primaryCurrency';
import { useTheme } from '@/ui/theme/ThemeProvider';
import type { PageContext } from './pageAddress';

/**
 * As it was when the screen opened: with another address its page would load again, under what the user has typed or pays.
 * Null until the notification permission is read.
 */
export function usePageContext(): PageContext | null {
  const [opening] = useState({
    address: useScreenAccount()?.addressString,
    lang: currentLanguage(),
    currency: usePrimaryCurrency()[0],
    themeStyle: useTheme().style,
  });
  const [pushNotifications, setGranted] = useState<boolean>();
  useEffect(() => {
    notifications.getPermission().then(
      (permission) => setGranted(permission === 'granted'),
      () => setGranted(false),
    );
  }, []);
  return pushNotifications === undefined ? null : { ...opening, pushNotifications };
}
