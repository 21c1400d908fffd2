/*
 * Fills two tabs with the card service's web app, or with the enrolment landing until the wallet
 * is enrolled and ready. Both tabs are `CardTab` with a different target. The landing gets that
 * target too, and gives way to the web app once `isReady` turns true.
 */
import { View } from 'react-native';
import { useNetwork } from '@/core/network';
import { fragment } from '@/navigation/fragment';
import type { NuvelaAppParams } from '@/navigation/params/card';
import { useTabBarOverlap } from '@/navigation/tabBar';
import { nuvelaUrl } from '@/sync/card/nuvelaUrl';
import { useEnrolledAndReady } from '../data/readiness';
import { NuvelaLandingComponent } from '../enrolment/components/NuvelaLandingComponent';
import { CardScreen } from './components/CardScreen';
import { NuvelaAppComponent } from './components/NuvelaAppComponent';

/** In cards mode these stand in the place of the wallet's history and settings. */
export const NuvelaTransactionsFragment = fragment(() => <CardTab target={{ type: 'transactions', query: {} }} />);
export const NuvelaSettings = fragment(() => <CardTab target={{ type: 'settings' }} />);

function CardTab({ target }: { target: NuvelaAppParams }) {
  // These hooks stand outside the callback below, because `CardScreen` skips it when there is no
  // account, and hooks must run at every render.
  const endpoint = nuvelaUrl(useNetwork().isTestnet);
  const isReady = useEnrolledAndReady();
  return (
    <View style={{ flex: 1, paddingBottom: useTabBarOverlap() }}>
      <CardScreen>
        {(account) =>
          isReady ? (
            <NuvelaAppComponent account={account} variant={target} />
          ) : (
            <NuvelaLandingComponent account={account} endpoint={endpoint} onEnrollType={target} isInTab />
          )
        }
      </CardScreen>
    </View>
  );
}
