import { useEffect } from 'react';
import { MixpanelEvent } from '@/core/analytics/events';
import { trackEvent } from '@/core/analytics/mixpanel';
import { CachedLinking } from '@/core/cachedLinking';
import { getIsTestnet } from '@/core/network';
import { linkSource } from './linkSource';

export function AppStartEvent() {
  useEffect(() => {
    const isTestnet = getIsTestnet();
    const source = linkSource(CachedLinking.getLastLink());
    trackEvent(MixpanelEvent.AppStart, { isTestnet, source }, isTestnet, true);
  }, []);
  return null;
}
