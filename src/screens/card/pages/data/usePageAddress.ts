import { useState } from 'react';
import { useBounceableWalletFormat } from '@/core/preferences/addressFormats';
import { useLanguage } from '@/i18n/language';
import { usePrimaryCurrency } from '@/sync/prices/primaryCurrency';
import { useTheme } from '@/ui/theme/ThemeProvider';
import type { PageLooks } from './pageAddress';

/**
 * The address that `build` gives for a target, with the settings of the moment. It stays until there is another target: a new
 * one would have the page load again, under what the user has typed or pays.
 */
export function usePageAddress<Target>(target: Target, build: (target: Target, looks: PageLooks) => string): string {
  const [lang] = useLanguage();
  const [currency] = usePrimaryCurrency();
  const [bounceable] = useBounceableWalletFormat();
  const themeStyle = useTheme().style;
  const open = () => ({
    opened: JSON.stringify(target),
    address: build(target, { lang, currency, themeStyle, bounceable }),
  });
  const [page, setPage] = useState(open);
  if (page.opened !== JSON.stringify(target)) setPage(open());
  return page.address;
}
