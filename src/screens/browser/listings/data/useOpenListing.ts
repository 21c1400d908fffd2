/*
 * Gives the handler for a tapped listing: it records the click, then starts the card offer or
 * opens the listing's address as a web app, depending on which list it came from.
 */
import { MixpanelEvent } from '@/core/analytics/events';
import { trackEvent } from '@/core/analytics/mixpanel';
import { useSelectedAccount } from '@/core/appState/appStateAtom';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { useOpenOffer } from '../../../banners/data/useOpenOffer';
import { openWebApp } from '../../data/openWebApp';
import type { BrowserListing } from './listings';

export type OpenListing = (listing: BrowserListing, type: 'banner' | 'list') => void;

export function useOpenListing(): OpenListing {
  const navigation = useTypedNavigation();
  const openOffer = useOpenOffer(useSelectedAccount()?.address);

  return ({ id, product_url, title, isNuvela }, type) => {
    trackEvent(MixpanelEvent.ProductBannerClick, { id, product_url, type });
    // The address of a card listing is tracked but not opened. For the others a null title becomes
    // undefined, and listing 7 gets the refId `browser-banner-7`.
    if (isNuvela) openOffer({ type: 'create' });
    else openWebApp(navigation, { url: product_url, title: title ?? undefined, refId: `browser-banner-${id}` });
  };
}
