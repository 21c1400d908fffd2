import { MixpanelEvent } from '@/core/analytics/events';
import { mixpanelFlush, mixpanelReset, trackEvent } from '@/core/analytics/mixpanel';
import { getAppState } from '@/core/appState/appState';
import { saveAccounts } from '@/core/appState/saveAccounts';
import { useReboot } from '@/core/lifecycle/reboot';
import { captureError } from '@/core/log';
import { getIsTestnet } from '@/core/network';
import { BiometricsState, PasscodeState, storeBiometricsState, storePasscodeState } from '@/core/secrets/securityState';
import { clientPersister } from '@/core/stores/clientPersister';
import { rootStore } from '@/core/stores/rootStore';
import { sharedStoragePersistence, storage, storagePersistence } from '@/core/stores/storage';
import { t } from '@/i18n/t';
import { deleteFromVault } from '@/platform/vault';
import { queryClient } from '@/sync/cache/queryClient';
import { showActionSheet } from '@/ui/feedback/showActionSheet';
import { loadKeyStorageRef } from './keyPlace';

/** Deletes the card service's data of a wallet, by its friendly address. */
type ClearCard = (address: string) => Promise<void>;

/**
 * Gives an operation that forgets the user's wallets. In full it wipes everything and starts the app anew, at "Welcome".
 * Else only the selected wallet goes, and the last one takes everything with it.
 */
export function useLogoutAndReset(clearCard?: ClearCard): (full: boolean) => void {
  const reboot = useReboot();
  return (full) => {
    const isTestnet = getIsTestnet();
    reportReset(isTestnet).catch((error) => captureError(error, 'logoutAndReset:analytics'));
    if (full || removeSelected(isTestnet, clearCard) === 0) {
      wipe(isTestnet);
      // Atoms still hold what was wiped, and would write it back.
      reboot();
    }
  };
}

/** Whoever uses the app from now on is somebody else. */
const reportReset = (isTestnet: boolean) =>
  Promise.all([
    mixpanelReset(isTestnet),
    trackEvent(MixpanelEvent.Reset, undefined, isTestnet),
    mixpanelFlush(isTestnet),
  ]);

/** Answers how many wallets are left. */
function removeSelected(isTestnet: boolean, clearCard?: ClearCard): number {
  const { addresses, selected } = getAppState();
  const removed = addresses[selected];
  if (!removed) return addresses.length;
  const card = clearCard?.(removed.address.toString({ testOnly: isTestnet }));
  card?.catch((error) => captureError(error, 'logoutAndReset:card'));
  const rest = addresses.filter(({ address }) => !address.equals(removed.address));
  if (rest.length > 0) rootStore().set(saveAccounts, { addresses: rest, selected: 0 }, isTestnet);
  return rest.length;
}

function wipe(isTestnet: boolean): void {
  const vaultItem = loadKeyStorageRef();
  for (const store of [storage, sharedStoragePersistence, storagePersistence]) store.clearAll();
  deleteFromVault(vaultItem).catch((error) => captureError(error, 'logoutAndReset:vault'));

  queryClient.cancelQueries();
  queryClient.clear();
  clientPersister.removeClient();

  rootStore().set(saveAccounts, { addresses: [], selected: -1 }, isTestnet);
  storeBiometricsState(BiometricsState.NotSet);
  storePasscodeState(PasscodeState.NotSet);
}

/** Asks whether everything on this device shall go. `overLock`: the question comes from the lock screen. */
export async function confirmLogout(options: { overLock?: boolean } = {}): Promise<boolean> {
  const choice = await showActionSheet({
    title: t('confirm.logout.title'),
    message: t('confirm.logout.message'),
    options: [t('common.cancel'), t('deleteAccount.logOutAndDelete')],
    cancelIndex: 0,
    destructiveIndex: 1,
    ...options,
  });
  return choice === 1;
}
