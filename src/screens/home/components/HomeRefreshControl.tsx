/*
 * Reloads what home shows when the user pulls, and keeps the mark turning until the first of two
 * events: an update reported for this owner, or the end of refreshInUse.
 */
import { useEffect, useState } from 'react';
import { solanaNetworkName, useNetwork } from '@/core/network';
import { onUpdated } from '@/sync/blocks/useSyncState';
import { queries } from '@/sync/cache/queries';
import { refreshInUse } from '@/sync/cache/refreshInUse';
import { useNuvelaAccountStatus } from '@/sync/card/useNuvelaAccountStatus';
import { useSpecialJetton } from '@/sync/jettons/specialJetton';
import { productsKind } from '@/sync/parties/hasNuvelaProducts';
import type { Address } from '@/ton/address';
import { RefreshControl, type RefreshControlProps } from '@/ui/components/RefreshControl';
import { useTheme } from '@/ui/theme/ThemeProvider';

interface HomeRefreshControlProps extends Omit<RefreshControlProps, 'refreshing' | 'onRefresh'> {
  address: Address;
  /** Absent for a hardware wallet. */
  solanaAddress?: string;
}

/** Pull to refresh for all that home shows of a wallet. */
export function HomeRefreshControl({ address, solanaAddress, ...props }: HomeRefreshControlProps) {
  const theme = useTheme();
  const { isTestnet } = useNetwork();
  const [refreshing, setRefreshing] = useState(false);
  const owner = address.toString({ testOnly: isTestnet });
  // Undefined until the jetton wallet is known; its query is then left out of the refresh.
  const dollars = useSpecialJetton(address)?.wallet?.toString({ testOnly: isTestnet });
  const kind = productsKind(useNuvelaAccountStatus(owner));

  // Listens only during a refresh. What onUpdated returns serves as the effect's cleanup, so a
  // change of owner moves the listener to the new one.
  useEffect(() => (refreshing ? onUpdated(owner, () => setRefreshing(false)) : undefined), [refreshing, owner]);

  const refresh = () => {
    setRefreshing(true);
    const nuvela = queries.nuvela(owner);
    refreshInUse(owner, [
      nuvela.otp,
      ...(dollars ? [queries.account(dollars).jettonWallet] : []),
      ...(solanaAddress ? [queries.solanaAccount(solanaAddress, solanaNetworkName({ isTestnet })).all] : []),
      nuvela.cards(kind),
    ]).then(() => setRefreshing(false));
  };
  // The caller's props may replace the tint, but the last two come after the spread and stay under
  // this component's control.
  return <RefreshControl tintColor={theme.iconUnchangeable} {...props} refreshing={refreshing} onRefresh={refresh} />;
}
