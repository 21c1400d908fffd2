/*
 * Reports the start of the app to analytics, with the network and the shortened source of the last
 * link.
 */
import { useEffect, useState } from 'react';
import { MixpanelEvent } from '@/core/analytics/events';
import { trackEvent } from '@/core/analytics/mixpanel';
import { CachedLinking } from '@/core/links/cachedLinking';
import { getIsTestnet } from '@/core/network';
import { linkSource } from './linkSource';

export function AppStartEvent() {
  // Read before home is there and takes it.
  const [link] = useState(CachedLinking.getLastLink);
  // `link` has no setter, so this runs once a mount.
  useEffect(() => {
    const isTestnet = getIsTestnet();
    trackEvent(MixpanelEvent.AppStart, { isTestnet, source: linkSource(link) }, isTestnet, true);
  }, [link]);
  return null;
}
