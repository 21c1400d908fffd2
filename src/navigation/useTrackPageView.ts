import { useEffect, useEffectEvent } from 'react';
import { type MaestraEvent, trackMaestraEvent } from '@/core/analytics/marketing';
import { useCurrentAddress } from '@/core/appState/currentAddress';
import { useNetwork } from '@/core/network';
import { useNuvelaProfile } from '@/sync/card/useNuvelaProfile';

/** Tells the marketing service once that a screen has opened. On mainnet only. */
export function useTrackPageView(event: MaestraEvent | null): void {
  const { isTestnet } = useNetwork();
  const { tonAddress } = useCurrentAddress();
  const profile = useNuvelaProfile(tonAddress);
  const track = useEffectEvent(() => {
    if (!event || isTestnet || !tonAddress) return;
    trackMaestraEvent(event, { walletID: tonAddress.toString(), quillonID: profile?.userId });
  });
  useEffect(() => track(), []);
}
