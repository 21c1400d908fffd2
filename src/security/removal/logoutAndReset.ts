import { MixpanelEvent } from '@/core/analytics/events';
import { mixpanelFlush, mixpanelReset, trackEvent } from '@/core/analytics/mixpanel';
import { getCurrentAddressNullable } from '@/core/appState/appState';
import { captureError } from '@/core/log';
import { getIsTestnet } from '@/core/network';
import { t } from '@/i18n/t';
import { showActionSheet } from '@/ui/feedback/showActionSheet';
import { forgetAllWallets, forgetWallet, useScreens } from './forgetWallet';

/**
 * Gives an operation that forgets the user's wallets. In full it wipes everything and starts the app anew, at "Welcome".
 * Else only the selected wallet goes, and the last one takes everything with it.
 */
export function useLogoutAndReset(): (full: boolean) => void {
  const screens = useScreens();
  return (full) => {
    reportReset(getIsTestnet()).catch((error) => captureError(error, 'logoutAndReset:analytics'));
    const selected = getCurrentAddressNullable();
    if (full) forgetAllWallets(screens);
    else if (selected) forgetWallet(selected.address, screens);
  };
}

/** Whoever uses the app from now on is somebody else. */
const reportReset = (isTestnet: boolean) =>
  Promise.all([
    mixpanelReset(isTestnet),
    trackEvent(MixpanelEvent.Reset, undefined, isTestnet),
    mixpanelFlush(isTestnet),
  ]);

/** Asks whether everything on this device shall go. */
export const confirmLogout = (options?: Pick<RemovalQuestion, 'overLock'>): Promise<boolean> =>
  confirmRemoval({
    title: t('confirm.logout.title'),
    message: t('confirm.logout.message'),
    action: t('deleteAccount.logOutAndDelete'),
    ...options,
  });

interface RemovalQuestion {
  title: string;
  /** Says what goes. */
  message: string;
  action: string;
  /** The question comes from the lock screen. */
  overLock?: boolean;
}

export async function confirmRemoval({ action, ...question }: RemovalQuestion): Promise<boolean> {
  const options = [t('common.cancel'), action];
  return (await showActionSheet({ ...question, options, cancelIndex: 0, destructiveIndex: 1 })) === 1;
}
