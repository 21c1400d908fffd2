import { useCurrentAddress } from '@/core/appState/currentAddress';
import { useNetwork } from '@/core/network';
import { useBounceableWalletFormat } from '@/core/preferences/addressFormats';
import { languageTitle, useLanguage } from '@/i18n/language';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { useOldWalletsBalances } from '@/sync/chain/oldWallets';
import { usePrimaryCurrency } from '@/sync/prices/primaryCurrency';
import { useThemeStyle } from '@/ui/theme/themeStyle';
import { useIsLedgerRoute } from '../../../ledger/data/useIsLedgerRoute';
import { useSupport } from '../../support/data/useSupport';
import type { Menu } from './rows';

export function useMenu(): Menu {
  const { isTestnet } = useNetwork();
  const { tonAddress } = useCurrentAddress();
  const [bounceable] = useBounceableWalletFormat();
  const [currency] = usePrimaryCurrency();
  const [themeStyle] = useThemeStyle();
  const [language] = useLanguage();
  return {
    navigate: useTypedNavigation().navigate,
    onSupport: useSupport().onSupport,
    isLedger: useIsLedgerRoute(),
    hasOldWallets: Boolean(useOldWalletsBalances()?.total),
    currency,
    address: tonAddress?.toString({ testOnly: isTestnet, bounceable }) ?? '',
    themeStyle,
    languageTitle: languageTitle(language),
  };
}
