import { getAppState } from '@/core/appState/appState';
import { warn } from '@/core/log';
import type { EncryptedData } from '@/core/secrets/seal';
import { getPasscodeState, PasscodeState, passcodeState } from '@/core/secrets/securityState';
import { rootStore } from '@/core/stores/rootStore';
import { t } from '@/i18n/t';
import { openAppSettings } from '@/platform/deviceAuth';
import { encryptData } from '@/security/keys/appKey';
import { confirmStartingOver } from '@/security/keys/biometricsAlerts';
import { biometricsElsePasscode, NoWayToKeyError } from '@/security/keys/biometricsElsePasscode';
import type { BiometricsCheckResult } from '@/security/keys/biometricsTriage';
import { encryptAndStoreAppKeyWithPasscode, generateNewKeyAndEncryptWithPasscode } from '@/security/keys/protectAppKey';
import { type AlertButton, showAlert } from '@/ui/feedback/showAlert';

const setPasscodeState = (state: PasscodeState) => rootStore().set(passcodeState, state);

/**
 * Seals the first wallet's phrase under the passcode that has just been chosen. Answers null when that fails, and the
 * user may choose again.
 */
export async function sealFirstPhrase(phrase: Uint8Array, passcode: string): Promise<EncryptedData | null> {
  // Wallets may have come meanwhile. A new key would shut them for ever.
  const hasWallets = getAppState().addresses.length > 0;
  try {
    if (!hasWallets) return await generateNewKeyAndEncryptWithPasscode(phrase, passcode, setPasscodeState);
    if (getPasscodeState() !== PasscodeState.Set) await encryptAndStoreAppKeyWithPasscode(passcode, setPasscodeState);
    return await encryptData(phrase, passcode);
  } catch {
    warn(hasWallets ? 'Failed to encrypt with passcode' : 'Failed to generate new key');
    return null;
  }
}

/** What the step that seals can do for the user. */
interface Step {
  /** Answers the passcode once it has opened a wallet. */
  askForPasscode(): Promise<string>;
  goBack(): void;
  openBiometricsSetup(): void;
  /** Deletes everything on this device. */
  reset(): void;
}

/**
 * Seals a phrase under the key that the wallets here have already; their owner opens it. Answers null when the user has
 * been led elsewhere, and nothing is to be added.
 */
export async function sealFurtherPhrase(phrase: Uint8Array, step: Step): Promise<EncryptedData | null> {
  // Stays unset where the user is told nothing.
  let choice: Choice | undefined;
  try {
    const sealed = await biometricsElsePasscode({
      withBiometrics: () => encryptData(phrase),
      withPasscode: async () =>
        choice && choice !== 'passcode' ? null : encryptData(phrase, await step.askForPasscode()),
      async explain(problem, hasPasscode) {
        // Nothing is enrolled any more, and the passcode still opens the key.
        if (problem !== 'use-passcode') choice = await explain(problem, hasPasscode);
      },
    });
    if (choice) follow(choice, step);
    return sealed;
  } catch (error) {
    if (!(error instanceof NoWayToKeyError)) throw error;
    if (!choice && !error.wasCancelled) throw new Error('Invalid app key');
    follow(choice ?? 'back', step);
    return null;
  }
}

type Choice = 'passcode' | 'back' | 'settings' | 'setup' | 'reset';

function follow(choice: Choice, step: Step): void {
  if (choice === 'setup') step.openBiometricsSetup();
  else if (choice === 'reset') step.reset();
  else step.goBack();
  if (choice === 'settings') openAppSettings();
}

const texts = 'security.auth';

/** Tells the user why biometrics gave no key, and answers how to go on. */
async function explain(problem: BiometricsCheckResult, hasPasscode: boolean): Promise<Choice> {
  switch (problem) {
    case 'biometrics-permission-check':
      return choose(`${texts}.biometricsPermissionCheck`, [
        hasPasscode
          ? { text: t(`${texts}.biometricsPermissionCheck.authenticate`), choice: 'passcode' }
          : { text: t('common.cancel'), style: 'cancel', choice: 'back' },
        { text: t(`${texts}.biometricsPermissionCheck.openSettings`), style: 'cancel', choice: 'settings' },
      ]);
    case 'biometrics-setup-again':
      return choose(`${texts}.biometricsSetupAgain`, [
        { text: t(`${texts}.biometricsSetupAgain.authenticate`), choice: 'passcode' },
        { text: t(`${texts}.biometricsSetupAgain.setup`), style: 'cancel', choice: 'setup' },
      ]);
    case 'biometrics-cooldown':
      return choose(`${texts}.biometricsCooldown`, [{ text: t('common.ok'), choice: 'back' }]);
    case 'corrupted':
      return (await confirmStartingOver()) ? 'reset' : 'back';
    default:
      throw new Error('Invalid app key');
  }
}

type Notice =
  | `${typeof texts}.biometricsPermissionCheck`
  | `${typeof texts}.biometricsSetupAgain`
  | `${typeof texts}.biometricsCooldown`;

const choose = (notice: Notice, buttons: readonly (AlertButton & { choice: Choice })[]): Promise<Choice> =>
  new Promise((resolve) =>
    showAlert(
      t(`${notice}.title`),
      t(`${notice}.message`),
      buttons.map(({ choice, ...button }) => ({ ...button, onPress: () => resolve(choice) })),
    ),
  );
