/*
 * Picks the scripts that a view's pages get, by the flags of PageApi. Pieces for looks and
 * controls go out without an origin; those that reach the app's services are tied to the origin of
 * the address that the view was opened with, and are left out when it has none. Lock and client
 * values are read while the list is built, so a script holds those of that moment.
 */
import { nativeBuildVersion } from 'expo-application';
import type { EdgeInsets } from 'react-native-safe-area-context';
import { getLockAppWithAuthState } from '@/core/preferences/appLock';
import { settings } from '@/core/settings';
import type { PageApi } from '@/navigation/params/webview';
import { isIos } from '@/platform/os';
import { webOriginOf } from '@/platform/pageView/scripts';
import type { PageScript } from '@/platform/pageView/types';
import { getLastAuthTimestamp } from '@/security/lock/lock';
import type { PageChannels } from '../messages/routeMessage';
import { emitterAPI, mainButtonAPI, statusBarAPI, toasterAPI } from './controlInterfaces';
import { authAPI, type ClientConfig, dappClientAPI, dappWalletAPI, supportAPI } from './serviceInterfaces';

/**
 * A build version that is null or not a number gives 0: "412" becomes 412, "1.2.3" becomes 0.
 */
const clientConfig = (): ClientConfig => ({
  appVersion: Number(nativeBuildVersion) || 0,
  platform: isIos ? 'ios' : 'android',
  storeUrl: isIos ? settings.IOS_STORE_URL : settings.ANDROID_STORE_URL,
});

/** What the pages of a view get before their own scripts, each piece with the origin that it belongs to. */
export function pageScripts(
  sourceUrl: string,
  api: PageApi,
  safeArea: EdgeInsets,
  { beforeLoadScript, followsAddress }: PageChannels,
): PageScript[] {
  const origin = webOriginOf(sourceUrl);
  const forAll = (text: string | false | undefined) => (text ? [{ text }] : []);
  const own = (text: string | false | undefined) => (text && origin ? [{ text, origin }] : []);
  // The last piece keeps a window.quillon that is already set, so it has to stay behind
  // beforeLoadScript.
  return [
    forAll(api.useMainButton && mainButtonAPI),
    forAll(api.useStatusBar && statusBarAPI(safeArea)),
    forAll(api.useToaster && toasterAPI),
    forAll(api.useEmitter && emitterAPI),
    own(api.useAuthApi && authAPI({ lastAuthTime: getLastAuthTimestamp(), isSecured: getLockAppWithAuthState() })),
    own(api.useWalletAPI && dappWalletAPI),
    own(api.useDappClient && dappClientAPI(clientConfig())),
    own(api.useSupportAPI && supportAPI),
    (followsAddress ? forAll : own)(beforeLoadScript),
    forAll('if (!window.quillon) window.quillon = Object.freeze({});'),
  ].flat();
}
