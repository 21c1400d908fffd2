import { preventAutoHideAsync } from 'expo-splash-screen';
import { LogBox } from 'react-native';
import { initAppsFlyer } from '@/core/analytics/attribution';
import { getAppState } from '@/core/appState/appState';
import { captureError } from '@/core/log';
import { presentNotifications } from '@/core/service/pushRegistration';
import { correctAddresses } from '@/core/switchNetwork';
import { syncedValues } from '@/core/synced/useCloudValue';
import { loadStartLanguage } from '@/i18n/language';
import { getColorScheme } from '@/platform/colorScheme';
import { ignoreFontScaling } from '@/platform/fontScaling';
import { installCrypto } from '@/platform/installCrypto';
import { onUnhandledRejection } from '@/platform/unhandledRejections';
import { getThemeStyleState, resolveThemeStyle } from '@/ui/theme/themeStyle';
import { migrateDontShowComments } from './migrations';

// What happens once in a process, before anything is drawn.
onUnhandledRejection((reason) => captureError(reason, 'app:unhandled'));
installCrypto();
ignoreFontScaling();
migrateDontShowComments();
correctAddresses();
syncedValues.sendWaitingEdits(getAppState().addresses);
initAppsFlyer();
presentNotifications();
// The navigator hides it when the first screen is there.
preventAutoHideAsync();
LogBox.ignoreAllLogs();

/** The first frame can't wait for the theme provider. */
export const startsDark = resolveThemeStyle(getThemeStyleState(), getColorScheme()) === 'dark';

/** Ends when the texts are there. Absent where they are already. */
export const textsLoading = loadStartLanguage();
