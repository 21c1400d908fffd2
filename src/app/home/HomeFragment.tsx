import { useStore } from 'jotai';
import { useEffect, useEffectEvent, useLayoutEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { ledgerAddressAtom } from '@/core/appState/ledgerAddressAtom';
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

/** However it was reached, home is a software wallet's: none of it is drawn while a hardware wallet is in use. */
export function HomeFragment() {
  const store = useStore();
  const [isReady, setReady] = useState(() => store.get(ledgerAddressAtom) === null);
  useLayoutEffect(() => {
    if (isReady) return;
    store.set(ledgerAddressAtom, null);
    // No change of wallets has said so.
    clearWebViewLocalStorage();
    setReady(true);
  }, [isReady, store]);
  return isReady ? <Home /> : null;
}

const Home = fragment(HomeScreen);

function HomeScreen() {
  const navigation = useTypedNavigation();
  const { isTestnet } = useNetwork();
  const { reset } = useLedgerTransport();
  const { navigateTo, ledger } = useParams<'Home'>();
  useLinksSubscription();

  // Once: opening a tab's screen from elsewhere gives home new parameters.
  const begin = useEffectEvent(() => {
    if (navigateTo) followNavigateTo(navigation, navigateTo, isTestnet);
    if (ledger) {
      reset();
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
