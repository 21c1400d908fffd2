/*
 * Collects network, account and profile while rendering, and sends them from an effect that runs
 * on mount.
 */
import { useEffect, useEffectEvent } from 'react';
import { type MaestraEvent, trackMaestraEvent } from '@/core/analytics/marketing';
import { useScreenAccount } from '@/core/appState/useScreenAccount';
import { useNetwork } from '@/core/network';
import { useNuvelaProfile } from '@/sync/card/useNuvelaProfile';

/** Tells the marketing service once that a screen has opened. On mainnet only. */
export function useTrackPageView(event: MaestraEvent | null): void {
  const { isTestnet } = useNetwork();
  const owner = useScreenAccount()?.address;
  const profile = useNuvelaProfile(owner);
  const track = useEffectEvent(() => {
    // An account that arrives after mount sends nothing, since the effect doesn't run again. A
    // profile still unknown then leaves `quillonID` undefined.
    if (!event || isTestnet || !owner) return;
    trackMaestraEvent(event, { walletID: owner.toString(), quillonID: profile?.userId });
  });
  useEffect(() => track(), []);
}
