import { useEffect, useState } from 'react';
import { mixpanelFlush, mixpanelReset } from '@/core/analytics/mixpanel';
import { getAppState } from '@/core/appState/appState';
import { type LeavingWallet, leavingWallet } from '@/core/appState/leavingWallet';
import { useReboot } from '@/core/lifecycle/reboot';
import { captureError } from '@/core/log';
import { getIsTestnet } from '@/core/network';
import { BiometricsState, PasscodeState, storeBiometricsState, storePasscodeState } from '@/core/secrets/securityState';
import { unregisterFromPush } from '@/core/service/pushRegistration';
import { clientPersister } from '@/core/stores/clientPersister';
import { emptyPersistence } from '@/core/stores/emptyPersistence';
import { rootStore } from '@/core/stores/rootStore';
import { sharedStoragePersistence, storage } from '@/core/stores/storage';
import { typedNavigateAndReplaceAll } from '@/navigation/navigate';
import { navigationRef } from '@/navigation/navigationRef';
import { afterNextFrame } from '@/platform/afterNextFrame';
import { deleteFromLegacyVault } from '@/platform/legacyVault';
import { notifications } from '@/platform/outside/notifications';
import { deleteFromVault } from '@/platform/vault';
import { clearWebContent } from '@/platform/WebViewCache';
import { saveAccounts } from '@/sync/accounts/saveAccounts';
import { forgetBlocks } from '@/sync/blocks/followBlocks';
import { forgetAnswersNaming, queryClient } from '@/sync/cache/queryClient';
import { cachedJettonWallets } from '@/sync/jettons/cachedJettonWallets';
import type { Address } from '@/ton/address';
import { dropDialogs } from '@/ui/feedback/dialogs';
import { loadKeyStorageRef } from '../keys/keyPlace';

/** By name: each deletes what one feature keeps of a wallet. Whatever is stored is changed before the first wait. */
export type CleanUps = Readonly<Record<string, (wallet: LeavingWallet) => unknown>>;

let cleanUps: CleanUps = {};

/** Call it once at the start. */
export function setCleanUps(list: CleanUps): void {
  cleanUps = list;
}

/** The screens that show a wallet until it is forgotten. */
export interface Screens {
  reboot(): void;
  /** Home takes the place of them all. */
  showHome(): void;
  gone: Promise<void>;
}

/** Of the calling screen, which goes with all others. */
export function useScreens(): Screens {
  const reboot = useReboot();
  const [{ promise: gone, resolve }] = useState(() => Promise.withResolvers<void>());
  useEffect(() => resolve, [resolve]);
  return { reboot, gone, showHome: () => typedNavigateAndReplaceAll(navigationRef, 'Home') };
}

/**
 * Takes a wallet off the device, with all that is kept of it, and leaves for home. The last one takes everything with it.
 * An address that the device doesn't have changes nothing.
 */
export function forgetWallet(address: Address, screens: Screens): void {
  const { addresses, selected } = getAppState();
  const account = addresses.find((one) => one.address.equals(address));
  if (!account) return;
  const isTestnet = getIsTestnet();
  Promise.all([mixpanelReset(isTestnet), mixpanelFlush(isTestnet)]).catch(logAs('analytics'));

  const rest = addresses.filter((one) => one !== account);
  if (rest.length === 0) {
    forgetAllWallets(screens);
    return;
  }
  const stillSelected = rest.indexOf(addresses[selected] ?? account);
  rootStore().set(saveAccounts, { addresses: rest, selected: Math.max(stillSelected, 0) }, isTestnet);
  cleanUpAfter(leavingWallet(account, rest), screens.gone);
  screens.showHome();
}

/** Empties the device and starts the app anew, at "Welcome". */
export function forgetAllWallets(screens: Screens): void {
  for (const account of getAppState().addresses) cleanUpAfter(leavingWallet(account, []), screens.gone);
  unregisterFromPush().catch(logAs('push'));
  notifications.dismissAll();
  wipe();
  // Some may have come behind the lock.
  dropDialogs();
  // Atoms still hold what was wiped, and would write it back.
  screens.reboot();
}

/** Has every feature forget a wallet that is no longer listed. `screensGone` ends with the screens that showed it. */
export function cleanUpAfter(wallet: LeavingWallet, screensGone: Promise<void>): void {
  const all: CleanUps = { ...cleanUps, answers: ({ names }) => forgetAnswers(names, screensGone) };
  for (const [name, cleanUp] of Object.entries(all)) (async () => cleanUp(wallet))().catch(logAs(name));
}

/** At once, or the next snapshot would have them. And again afterwards: a screen that is still there makes them anew. */
async function forgetAnswers(names: readonly string[], screensGone: Promise<void>): Promise<void> {
  clientPersister.removeClient();
  const known = [...names, ...cachedJettonWallets(names)];
  forgetAnswersNaming(known);
  await screensGone;
  await afterNextFrame();
  forgetAnswersNaming([...known, ...cachedJettonWallets(names)]);
}

function wipe(): void {
  const isTestnet = getIsTestnet();
  const keyItem = loadKeyStorageRef();
  for (const store of [storage, sharedStoragePersistence]) store.clearAll();
  emptyPersistence();
  for (const remove of [deleteFromVault, deleteFromLegacyVault]) remove(keyItem).catch(logAs('vault'));

  queryClient.cancelQueries();
  queryClient.clear();
  clientPersister.removeClient();
  // The app starts on mainnet again, whichever network these were of.
  forgetBlocks();
  clearWebContent().catch(logAs('webContent'));

  rootStore().set(saveAccounts, { addresses: [], selected: -1 }, isTestnet);
  storeBiometricsState(BiometricsState.NotSet);
  storePasscodeState(PasscodeState.NotSet);
}

const logAs = (step: string) => (error: unknown) => captureError(error, `forgetWallet:${step}`);
