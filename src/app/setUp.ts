// Among what this sets up is the loader behind `import()`, which fetches a language's texts.
import 'expo';
import { preventAutoHideAsync } from 'expo-splash-screen';
import { setStatusBarStyle } from 'expo-status-bar';
import { LogBox } from 'react-native';
import { z } from 'zod';
import { initAppsFlyer } from '@/core/analytics/attribution';
import { getAppState, getCurrentAddress, sealUtilityKeys } from '@/core/appState/appState';
import { getLedgerSelected } from '@/core/appState/ledgerRecords';
import { within } from '@/core/calls/within';
import { captureError } from '@/core/log';
import { getIsTestnet } from '@/core/network';
import { presentNotifications } from '@/core/service/pushRegistration';
import { isLocalBuild, settings } from '@/core/settings';
import { finishStoring } from '@/core/stores/storeTogether';
import { loadStartLanguage } from '@/i18n/language';
import { setLinkActions } from '@/navigation/links/useLinkNavigator';
import { setOutsideRouteNeeds } from '@/navigation/outsideRoutes';
import { getColorScheme } from '@/platform/colorScheme';
import { loadDeviceKey } from '@/platform/deviceKey';
import { playEntrancesOnce } from '@/platform/entrances';
import { ignoreFontScaling } from '@/platform/fontScaling';
import { installBase64 } from '@/platform/installBase64';
import { installCrypto } from '@/platform/installCrypto';
import { isIos, isWeb } from '@/platform/os';
import { admitOutsideServices } from '@/platform/outside/admission';
import { onUnhandledRejection } from '@/platform/unhandledRejections';
import { openCardRoute } from '@/screens/links/open/data/actions/cardLinks';
import { startLinkIntake } from '@/screens/links/open/data/intake';
import { dispatchLink } from '@/screens/links/open/data/linkActions';
import { setCleanUps } from '@/security/removal/forgetWallet';
import { correctAddresses } from '@/sync/accounts/switchNetwork';
import { restoreCache } from '@/sync/cache/snapshot';
import { syncedValues } from '@/sync/shared/useCloudValue';
import { findConnectApp } from '@/sync/tonconnect/connectedApps';
import { getThemeStyleState, resolveThemeStyle } from '@/ui/theme/themeStyle';
import { cleanUps } from './cleanUps';
import { migrateDontShowComments } from './migrations';

// What happens once in a process, before anything is drawn.

// Before any schema is made: it compiles its parser then, which pays only on an engine with a JIT.
step('schemas', () => z.config({ jitless: !isWeb }));
step('rejections', () => onUnhandledRejection((reason) => captureError(reason, 'app:unhandled')));
step('crypto', () => installCrypto());
step('base64', () => installBase64());
step('fonts', () => ignoreFontScaling());
step('entrances', () => playEntrancesOnce());
step('journal', () => finishStoring());
step('spamComments', () => migrateDontShowComments());
step('addresses', () => correctAddresses());
step('waitingEdits', () => syncedValues.sendWaitingEdits(getAppState().addresses));
step('cleanUps', () => setCleanUps(cleanUps));
step('outsideRoutes', () =>
  setOutsideRouteNeeds({
    // The screen speaks for the software wallet, which isn't in use over a hardware wallet's home.
    isConnectedApp: (url) => !getLedgerSelected() && !!findConnectApp(getCurrentAddress().addressString, url),
    openCardRoute: (navigation, target) => openCardRoute(navigation, target),
  }),
);
step('outsideServices', () => {
  if (isLocalBuild) return;
  const apiKey = isIos ? settings.INTERCOM_IOS_API : settings.INTERCOM_ANDROID_API;
  admitOutsideServices({ supportChat: { appId: settings.INTERCOM_APP, apiKey }, onFault: captureError });
});
step('attribution', () => initAppsFlyer());
step('notifications', () => presentNotifications());
step('linkActions', () => setLinkActions((link, context) => dispatchLink(link, context)));
step('links', () => startLinkIntake());
// The navigator hides it when the first screen is there.
step('splash', () => preventAutoHideAsync());
LogBox.ignoreAllLogs();

/** The first frame can't wait for the theme provider. */
export const startsDark = step('theme', () => resolveThemeStyle(getThemeStyleState(), getColorScheme())) === 'dark';
step('statusBar', () => setStatusBarStyle(startsDark ? 'light' : 'dark'));

/** The app starts without the device key rather than not at all. */
const KEY_PATIENCE_MS = 3000;

async function readyDeviceKey(): Promise<void> {
  await step('deviceKey', () => loadDeviceKey());
  step('utilityKeys', () => sealUtilityKeys(getIsTestnet()));
}

const loads = [
  step('language', () => loadStartLanguage()),
  within(KEY_PATIENCE_MS, readyDeviceKey()),
  // Drawn before they are back, home would be drawn twice.
  step('answers', () => restoreCache()),
];

/** Ends when all that the first drawing needs is there. */
export const loading = Promise.all(loads);

/** A step that fails is logged, and the app starts without it. A module loads where it is first named: name it inside. */
function step<Result>(name: string, run: () => Result): Result | undefined {
  try {
    return run();
  } catch (error) {
    captureError(error, `setUp:${name}`);
    return undefined;
  }
}
