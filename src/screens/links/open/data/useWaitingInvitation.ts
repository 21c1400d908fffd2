import { useEffect, useEffectEvent } from 'react';
import { CachedLinking } from '@/core/links/cachedLinking';
import { DOGS_INVITATION } from '@/core/links/dogsRef';
import { resolveUrl } from '@/core/links/resolveUrl';
import { useNetwork } from '@/core/network';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { getDogsInvShown } from '@/sync/card/invitations';

/** Greets whom the partner has invited to a device without a wallet. The link goes on waiting for home. */
export function useWaitingInvitation(): void {
  const { navigate } = useTypedNavigation();
  const { isTestnet } = useNetwork();
  const greet = useEffectEvent(() => {
    // The invitation's screen leads back here.
    if (getDogsInvShown()) return;
    const text = CachedLinking.getLastLink();
    const link = text ? resolveUrl(text, isTestnet) : null;
    if (link?.type === 'nuvela-invitation' && link.invitationId === DOGS_INVITATION) navigate('DogsInvite');
  });
  useEffect(() => greet(), []);
}
