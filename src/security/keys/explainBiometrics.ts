import { countAccounts } from '@/core/appState/appState';
import { getPasscodeState, PasscodeState } from '@/core/secrets/securityState';
import { type TextKey, t } from '@/i18n/t';
import { openAppSettings } from '@/platform/deviceAuth';
import { type AlertButton, showAlert } from '@/ui/feedback/showAlert';
import { useLogoutAndReset } from '../removal/logoutAndReset';
import { type BiometricsCheckResult, checkBiometricsPermissions } from './biometricsTriage';

/** How the user goes on after biometrics gave no key: "setup" sets them up anew, "reset" deletes everything here. */
export type BiometricsChoice = 'passcode' | 'setup' | 'reset' | 'back';

interface Notice {
  title: TextKey;
  message: TextKey;
  buttons: readonly (Pick<AlertButton, 'style'> & { text: TextKey; choice: BiometricsChoice; run?: () => unknown })[];
}

interface Situation {
  hasPasscode: boolean;
  hasMoreWallets: boolean;
}

const cancel = { text: 'common.cancel', style: 'cancel', choice: 'back' } as const;

/** What isn't here needs no words. */
const notices: Partial<Record<BiometricsCheckResult, (situation: Situation) => Notice>> = {
  'biometrics-permission-check': ({ hasPasscode }) => ({
    title: 'security.auth.biometricsPermissionCheck.title',
    message: 'security.auth.biometricsPermissionCheck.message',
    buttons: [
      hasPasscode ? { text: 'security.auth.biometricsPermissionCheck.authenticate', choice: 'passcode' } : cancel,
      { ...cancel, text: 'security.auth.biometricsPermissionCheck.openSettings', run: openAppSettings },
    ],
  }),
  'biometrics-setup-again': () => ({
    title: 'security.auth.biometricsSetupAgain.title',
    message: 'security.auth.biometricsSetupAgain.message',
    buttons: [
      { text: 'security.auth.biometricsSetupAgain.authenticate', choice: 'passcode' },
      { text: 'security.auth.biometricsSetupAgain.setup', style: 'cancel', choice: 'setup' },
    ],
  }),
  'biometrics-cooldown': () => ({
    title: 'security.auth.biometricsCooldown.title',
    message: 'security.auth.biometricsCooldown.message',
    buttons: [{ text: 'common.ok', choice: 'back' }],
  }),
  corrupted: ({ hasMoreWallets }) => ({
    title: 'security.auth.biometricsCorrupted.title',
    message: `security.auth.biometricsCorrupted.${hasMoreWallets ? 'messageLogout' : 'message'}`,
    buttons: [
      cancel,
      {
        text: `security.auth.biometricsCorrupted.${hasMoreWallets ? 'logout' : 'restore'}`,
        style: 'destructive',
        choice: 'reset',
      },
    ],
  }),
};

interface Options {
  /** The caller can lead to the set-up of biometrics. */
  canSetUp?: boolean;
  /** The alert comes from the lock screen. */
  overLock?: boolean;
}

/**
 * Tells the user why biometrics gave no key, and answers what they choose. Undefined where there is nothing to tell. Nothing
 * has been deleted yet.
 */
export async function explainBiometrics(
  problem: BiometricsCheckResult,
  { canSetUp = false, overLock }: Options = {},
): Promise<BiometricsChoice | undefined> {
  const notice = notices[problem]?.({
    hasPasscode: getPasscodeState() === PasscodeState.Set,
    hasMoreWallets: countAccounts() > 1,
  });
  if (!notice) return undefined;
  const buttons = notice.buttons.filter(({ choice }) => choice !== 'setup' || canSetUp);
  return new Promise((resolve) => {
    const answers = buttons.map(({ text, style, choice, run }) => ({
      text: t(text),
      style,
      onPress: () => {
        run?.();
        resolve(choice);
      },
    }));
    showAlert(t(notice.title), t(notice.message), answers, { overLock });
  });
}

/**
 * For a screen that needs the key itself, and got an error instead. Gives an operation that tells the user why, and deletes
 * everything if they start over. It answers whether there was anything to tell.
 */
export function useExplainFailure(): (failure: unknown, options?: Options) => Promise<boolean> {
  const logoutAndReset = useLogoutAndReset();
  return async (failure, options) => {
    const choice = await explainBiometrics(await checkBiometricsPermissions(getPasscodeState(), failure), options);
    if (choice === 'reset') logoutAndReset(true);
    return choice !== undefined;
  };
}
