import { useScreenAccount } from '@/core/appState/useScreenAccount';
import { useNetwork } from '@/core/network';
import { queryClient } from '@/sync/cache/queryClient';
import { getNuvelaToken } from '@/sync/card/nuvelaToken';
import { nuvelaUrl } from '@/sync/card/nuvelaUrl';
import { useOwner } from '@/sync/card/polling';
import { NuvelaUserState, nuvelaStatusQuery, useNuvelaAccountStatus } from '@/sync/card/useNuvelaAccountStatus';
import type { Address } from '@/ton/address';
import { getIsConnectAppReady, useIsConnectAppReady } from './useIsConnectAppReady';

/** Whether a wallet goes to the web app, and not to the landing. They differ on purpose. */
export interface Readiness {
  /** Of accounts and cards: a status that isn't known yet means the landing. */
  forRows: boolean;
  /** "Add new account" and "Payments": it means the web app. */
  forActions: boolean;
  /** The same, but a user without a referral gets the landing. */
  forTabs: boolean;
}

function readinessOf(isConnected: boolean, state: NuvelaUserState | undefined): Readiness {
  const forActions = isConnected && state !== NuvelaUserState.NeedEnrollment;
  return { forActions, forRows: forActions && !!state, forTabs: forActions && state !== NuvelaUserState.NoRef };
}

export function useReadiness(address: Address | string | undefined): Readiness {
  const { isTestnet } = useNetwork();
  const owner = useOwner(address);
  return readinessOf(useIsConnectAppReady(nuvelaUrl(isTestnet), owner), useNuvelaAccountStatus(owner)?.state);
}

/** For the tabs, of the account that the screen works for. False without one. */
export const useEnrolledAndReady = (): boolean => useReadiness(useScreenAccount()?.address).forTabs;

/** From what is stored and cached, for what acts outside a drawing. */
export function getReadiness(address: string, isTestnet: boolean): Readiness {
  const status = queryClient.getQueryData(nuvelaStatusQuery(address, { isTestnet }).queryKey);
  return readinessOf(getIsConnectAppReady(nuvelaUrl(isTestnet), address), status?.state);
}

/** For links: as for rows, and there has to be a token. */
export const getNeedsEnrollment = (address: string, isTestnet: boolean): boolean =>
  !getNuvelaToken(address) || !getReadiness(address, isTestnet).forRows;
