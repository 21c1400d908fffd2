/*
 * Gathers the settings that a card page's address carries in its query.
 */
import { useBounceableWalletFormat } from '@/core/preferences/addressFormats';
import { useLanguage } from '@/i18n/language';
import { usePrimaryCurrency } from '@/sync/prices/primaryCurrency';
import { useTheme } from '@/ui/theme/ThemeProvider';
import type { PageLooks } from './pageAddress';

export function usePageLooks(): PageLooks {
  const [lang] = useLanguage();
  const [currency] = usePrimaryCurrency();
  const [bounceable] = useBounceableWalletFormat();
  // The object is new on every render, so an effect that depends on it would run each time.
  return { lang, currency, themeStyle: useTheme().style, bounceable };
}
