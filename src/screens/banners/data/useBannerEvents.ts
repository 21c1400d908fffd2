import { useEffect, useEffectEvent } from 'react';
import { MixpanelEvent } from '@/core/analytics/events';
import { trackEvent } from '@/core/analytics/mixpanel';
import { useNetwork } from '@/core/network';
import { useAppConfig } from '@/sync/config/appConfig';

export type BannerScreen = 'Home' | 'Settings';

interface Shown {
  id: number;
  /** In the network's friendly form. */
  wallet: string | undefined;
  screen: BannerScreen;
  isDogs?: boolean;
}

/** Tells analytics of a card-service banner's view, if the service asks for views. Gives what tells of a tap. */
export function useBannerEvents({ id, wallet, screen, ...more }: Shown): () => void {
  const { isTestnet } = useNetwork();
  const tracksViews = useAppConfig().features?.trackViews === true;

  const onView = useEffectEvent((shown: Shown & { isTestnet: boolean }) => {
    trackEvent(MixpanelEvent.NuvelaBannerView, { ...shown, ...more }, shown.isTestnet, true);
  });
  useEffect(() => {
    if (tracksViews) onView({ id, wallet, isTestnet, screen });
  }, [tracksViews, id, wallet, isTestnet, screen]);

  return () => trackEvent(MixpanelEvent.NuvelaBanner, { id, wallet, isTestnet, screen, ...more }, isTestnet, true);
}
