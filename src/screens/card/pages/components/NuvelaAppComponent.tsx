/*
 * Opens the card service's web app for one account and gives it what it needs before its own
 * scripts run: the wallet bridge and a snapshot of status, token and accounts. Address, bridge and
 * snapshot are made here and passed to `CardWebView`, which does the loading. On the way out the
 * account's cached card data is invalidated, because the page may have changed it.
 */
import { useEffect, useState } from 'react';
import { MixpanelEvent } from '@/core/analytics/events';
import { MaestraEvent } from '@/core/analytics/marketing';
import { trackEvent } from '@/core/analytics/mixpanel';
import { useTrackEvent } from '@/core/analytics/useTrack';
import type { ScreenAccount } from '@/core/appState/useScreenAccount';
import { getSearchParams } from '@/core/links/campaign';
import { useNetwork } from '@/core/network';
import type { NuvelaAppParams } from '@/navigation/params/card';
import { useTrackPageView } from '@/navigation/useTrackPageView';
import { getNuvelaToken } from '@/sync/card/nuvelaToken';
import { nuvelaUrl } from '@/sync/card/nuvelaUrl';
import { useNuvelaAccountStatus } from '@/sync/card/useNuvelaAccountStatus';
import { useNuvelaAccounts } from '@/sync/card/useNuvelaAccounts';
import { useDAppBridge } from '../../../tonconnect/page/useDAppBridge';
import { onNuvelaInvalidate } from '../../data/onNuvelaInvalidate';
import { initialStateScript } from '../data/initialState';
import { cardPageAddress } from '../data/pageAddress';
import { usePageAddress } from '../data/usePageAddress';
import { CardWebView, walletInterfaces } from './CardWebView';
import { NuvelaLoader } from './NuvelaLoader';

/** The card service's web app for one account, which it finds signed in and connected. */
export function NuvelaAppComponent({ account, variant }: { account: ScreenAccount; variant: NuvelaAppParams }) {
  // The bridge, the token and the cache go by `addressString`, while the web view takes `address`
  // itself.
  const { address, addressString, isLedger } = account;
  const { type } = variant;
  const { isTestnet } = useNetwork();
  const endpoint = nuvelaUrl(isTestnet);
  const url = usePageAddress(variant, (target, looks) => cardPageAddress(endpoint, target, looks, getSearchParams()));
  const bridge = useDAppBridge(endpoint, { address: addressString, isLedger });
  const initialState = useInitialState(addressString);
  // Set at the first render and kept, so the close event measures the whole stay, reloads
  // included.
  const [shownAt] = useState(() => Date.now());

  useTrackEvent(MixpanelEvent.Nuvela, { url: type }, isTestnet);
  // A hook can't be called conditionally, so the other types pass null.
  useTrackPageView(type === 'createCard' ? MaestraEvent.ViewCardIssuePage : null);
  // However the screen is left, the page may have changed accounts and status.
  useEffect(() => () => void onNuvelaInvalidate(addressString, isTestnet), [addressString, isTestnet]);

  // The bridge's script and its `onMessage` belong together: the page calls through the one and is
  // answered through the other. The semicolon keeps the two scripts apart. A 'path' target has no
  // loader type of its own and borrows the account's.
  return (
    <CardWebView
      {...walletInterfaces}
      endpoint={endpoint}
      url={url}
      address={address}
      beforeLoadScript={`${bridge.script};${initialState}`}
      onMessage={bridge.onMessage}
      onClose={() => trackEvent(MixpanelEvent.NuvelaClose, { type, duration: Date.now() - shownAt }, isTestnet)}
      loader={(state) => <NuvelaLoader {...state} type={type === 'path' ? 'account' : type} />}
    />
  );
}

/** Taken once: the page asks the service itself from then on. */
function useInitialState(address: string): string {
  // These hooks keep running at later renders, but their newer values don't reach the script.
  const status = useNuvelaAccountStatus(address);
  const accounts = useNuvelaAccounts(address);
  // The initialiser runs at the first render only, so the script stays the same string while
  // queries refresh, and a reload inside `CardWebView` starts from the same snapshot. Another
  // account gets its own, since `CardScreen` keys its children by address.
  return useState(() => initialStateScript(status, getNuvelaToken(address), accounts))[0];
}
