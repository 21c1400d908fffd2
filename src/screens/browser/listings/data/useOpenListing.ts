import { MixpanelEvent } from '@/core/analytics/events';
import { trackEvent } from '@/core/analytics/mixpanel';
import { useSelectedAccount } from '@/core/appState/appStateAtom';
import { useNetwork } from '@/core/network';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { nuvelaUrl } from '../../../card/data/nuvelaUrl';
import { useIsConnectAppReady } from '../../../card/data/useIsConnectAppReady';
import { NuvelaUserState, useNuvelaAccountStatus } from '../../../card/data/useNuvelaAccountStatus';
import { openWebApp } from '../../data/openWebApp';
import type { BrowserListing } from './listings';

export type OpenListing = (listing: BrowserListing, type: 'banner' | 'list') => void;

export function useOpenListing(): OpenListing {
  const navigation = useTypedNavigation();
  const { isTestnet } = useNetwork();
  const endpoint = nuvelaUrl(isTestnet);
  const status = useNuvelaAccountStatus(useSelectedAccount()?.address);
  const isEnrolled = useIsConnectAppReady(endpoint) && status?.state !== NuvelaUserState.NeedEnrollment;

  return ({ id, product_url, title, isNuvela }, type) => {
    trackEvent(MixpanelEvent.ProductBannerClick, { id, product_url, type });
    if (!isNuvela)
      openWebApp(navigation, { url: product_url, title: title ?? undefined, refId: `browser-banner-${id}` });
    else if (isEnrolled) navigation.navigateNuvela({ type: 'create' }, isTestnet);
    else navigation.navigateNuvelaLanding({ endpoint, onEnrollType: { type: 'create' } }, isTestnet);
  };
}
