import { useSetAtom } from 'jotai';
import { useEffect, useEffectEvent, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { ledgerAddressAtom } from '@/core/appState/ledgerAddressAtom';
import { clearLedgerSelected } from '@/core/appState/ledgerRecords';
import { clearWebViewLocalStorage } from '@/core/lifecycle/cardPage';
import { useNetwork } from '@/core/network';
import { fragment, useParams } from '@/navigation/fragment';
import type { RootRoutes } from '@/navigation/routes';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { deviceModel } from '@/platform/deviceModel';
import { isIos } from '@/platform/os';
import { getDeviceScreenCurve } from '@/screens/home/components/deviceScreenCurve';
import { useLinksSubscription } from '@/screens/links/open/data/useLinksSubscription';
import { useLedgerTransport } from '@/security/ledger/useLedgerTransport';
import { followNavigateTo } from './followNavigateTo';
import { HomeTabs } from './HomeTabs';

export const HomeFragment = fragment(HomeScreen);

function HomeScreen() {
  const navigation = useTypedNavigation();
  const { isTestnet } = useNetwork();
  const transport = useLedgerTransport();
  const { navigateTo, ledger } = useParams<'Home'>();
  useLinksSubscription();
  // However it was reached, home is a software wallet's. Before the tabs are drawn: they read the selection once.
  useState(clearLedgerSelected);
  const setLedgerAddress = useSetAtom(ledgerAddressAtom);

  // Once: opening a tab's screen from elsewhere gives home new parameters.
  const begin = useEffectEvent(() => {
    // A hardware account was in use until now, and no change of wallets has said so.
    if (transport.addr) clearWebViewLocalStorage();
    setLedgerAddress(null);
    if (navigateTo) followNavigateTo(navigation, navigateTo, isTestnet);
    if (ledger) {
      transport.reset();
      navigation.navigate('Ledger');
    }
  });
  useEffect(() => begin(), []);

  const radius = useTopCorners(navigation);
  return (
    <View style={styles.behind}>
      <View style={[styles.content, { borderTopStartRadius: radius, borderTopEndRadius: radius }]}>
        <HomeTabs />
      </View>
    </View>
  );
}

const selectors: readonly string[] = ['AccountSelector', 'StakingPoolSelector'] satisfies (keyof RootRoutes)[];

/** On an iPhone a selector pushes home back like a card, whose corners are then those of the display. */
function useTopCorners({ base }: ReturnType<typeof useTypedNavigation>): number | undefined {
  const [radius, setRadius] = useState<number>();
  useEffect(() => {
    if (!isIos) return;
    return base.addListener('blur', () => {
      const hasSelector = base.getState().routes.some(({ name }) => selectors.includes(name));
      setRadius(hasSelector ? getDeviceScreenCurve(deviceModel) : undefined);
    });
  }, [base]);
  return radius;
}

const styles = StyleSheet.create({
  behind: { flex: 1, backgroundColor: 'black' },
  content: { flex: 1, overflow: 'hidden' },
});
