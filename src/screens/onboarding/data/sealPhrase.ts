import { getAppState } from '@/core/appState/appState';
import { warn } from '@/core/log';
import type { EncryptedData } from '@/core/secrets/seal';
import {
  BiometricsState,
  getBiometricsState,
  getPasscodeState,
  PasscodeState,
  passcodeState,
} from '@/core/secrets/securityState';
import { rootStore } from '@/core/stores/rootStore';
import { t } from '@/i18n/t';
import { openAppSettings } from '@/platform/deviceAuth';
import { encryptData, VaultError } from '@/security/appKey';
import { confirmStartingOver } from '@/security/biometricsAlerts';
import { checkBiometricsPermissions } from '@/security/biometricsTriage';
import { encryptAndStoreAppKeyWithPasscode, generateNewKeyAndEncryptWithPasscode } from '@/security/protectAppKey';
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
  const state = getPasscodeState();
  const hasPasscode = state === PasscodeState.Set;
  const sealWithPasscode = async () => encryptData(phrase, await step.askForPasscode());

  if (getBiometricsState() !== BiometricsState.InUse) {
    if (hasPasscode) return sealWithPasscode();
    throw new Error('Invalid app key');
  }
  let failure: unknown;
  try {
    return await encryptData(phrase);
  } catch (error) {
    failure = error;
  }
  if (failure instanceof VaultError && failure.outcome === 'cancelled') {
    if (hasPasscode) return sealWithPasscode();
    step.goBack();
    return null;
  }

  const problem = await checkBiometricsPermissions(state, failure);
  // Nothing is enrolled any more, and the passcode still opens the key.
  if (problem === 'use-passcode') return sealWithPasscode();
  const choice = await explain(problem, hasPasscode);
  if (choice === 'passcode') {
    const sealed = await sealWithPasscode();
    step.goBack();
    return sealed;
  }
  if (choice === 'setup') step.openBiometricsSetup();
  else if (choice === 'reset') step.reset();
  else step.goBack();
  if (choice === 'settings') openAppSettings();
  return null;
}

type Choice = 'passcode' | 'back' | 'settings' | 'setup' | 'reset';

const texts = 'security.auth';

/** Tells the user why biometrics gave no key, and answers how to go on. */
async function explain(
  problem: Awaited<ReturnType<typeof checkBiometricsPermissions>>,
  hasPasscode: boolean,
): Promise<Choice> {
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
