/*
 * Collects what the menu's rows depend on from the account, network, preferences, card and chain
 * hooks into one plain object. The rows themselves then need no hooks.
 */
import { useScreenAccount } from '@/core/appState/useScreenAccount';
import { useNetwork } from '@/core/network';
import { useBounceableWalletFormat } from '@/core/preferences/addressFormats';
import { languageTitle, useLanguage } from '@/i18n/language';
import { useSupport } from '@/navigation/support/useSupport';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { useLedgerTransport } from '@/security/ledger/useLedgerTransport';
import { useHasNuvelaProducts } from '@/sync/card/useNuvelaAccounts';
import { useOldWalletsBalances } from '@/sync/chain/oldWallets';
import { usePrimaryCurrency } from '@/sync/prices/primaryCurrency';
import { useThemeStyle } from '@/ui/theme/themeStyle';
import { useAccountsAction } from '../../../card/data/useAccountsAction';
import type { Menu } from './rows';

export function useMenu(): Menu {
  const { isTestnet } = useNetwork();
  // Without an account the menu counts as not Ledger, and the address is empty.
  const account = useScreenAccount();
  // Only the values are taken from these pairs; changing them is left to other screens.
  const [bounceable] = useBounceableWalletFormat();
  const [currency] = usePrimaryCurrency();
  const [themeStyle] = useThemeStyle();
  const [language] = useLanguage();
  const { navigate, navigateAndReplaceHome } = useTypedNavigation();
  const { reset } = useLedgerTransport();
  // Several hooks are called inside this literal, so no early return may come before it.
  return {
    navigate,
    onSupport: useSupport().onSupport,
    isLedger: account?.isLedger ?? false,
    // The move to home is given to `reset` as a callback, not made here, so a press alone does not
    // leave the tab.
    onLedgerLogout: () => reset({ isLogout: true, onLogoutCallback: () => navigateAndReplaceHome() }),
    hasCardProducts: useHasNuvelaProducts(account?.address),
    onSpendingAccounts: useAccountsAction(account?.address),
    hasOldWallets: !!useOldWalletsBalances()?.length,
    currency,
    address: account?.address.toString({ testOnly: isTestnet, bounceable }) ?? '',
    themeStyle,
    languageTitle: languageTitle(language),
  };
}
