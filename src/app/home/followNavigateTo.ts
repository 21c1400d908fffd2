/*
 * Turns a target object into one navigation call, chosen by its type field. Each case passes on
 * just the part that its screen takes, and the network flag matters to two of them.
 */
import type { HomeNavigateTo } from '@/navigation/params/home';
import type { TypedNavigation } from '@/navigation/typedNavigation';
import { openProduct } from '@/screens/links/open/data/actions/deepLinks';

/** Opens what another part of the app has handed to home. */
export function followNavigateTo(navigation: TypedNavigation, target: HomeNavigateTo, isTestnet: boolean) {
  // There is no default, so a type outside these five opens nothing and returns undefined.
  switch (target.type) {
    case 'tx':
      return navigation.navigateTonTransaction(target.transaction);
    case 'tonconnect-request':
      return navigation.navigateTransfer(target.request);
    case 'nuvela-landing':
      return navigation.navigateNuvelaLanding(target, isTestnet);
    case 'nuvela-app':
      return navigation.navigateNuvela(target.params, isTestnet);
    case 'deep-link':
      return openProduct(navigation, target.deepLinkType);
  }
}
