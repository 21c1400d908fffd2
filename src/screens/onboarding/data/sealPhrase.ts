import { getAppState } from '@/core/appState/appState';
import type { EncryptedData } from '@/core/secrets/seal';
import { BiometricsState, getPasscodeState, PasscodeState, passcodeState } from '@/core/secrets/securityState';
import { rootStore } from '@/core/stores/rootStore';
import { encryptData } from '@/security/keys/appKey';
import { biometricsElsePasscode, NoWayToKeyError, noteBiometrics } from '@/security/keys/biometricsElsePasscode';
import { type BiometricsChoice, explainBiometrics } from '@/security/keys/explainBiometrics';
import { encryptAndStoreAppKeyWithPasscode, generateNewKeyAndEncryptWithPasscode } from '@/security/keys/protectAppKey';

const setPasscodeState = (state: PasscodeState) => rootStore().set(passcodeState, state);

/** Seals the first wallet's phrase under the passcode that has just been chosen. */
export async function sealFirstPhrase(phrase: Uint8Array, passcode: string): Promise<EncryptedData> {
  if (getAppState().addresses.length === 0) {
    const sealed = await generateNewKeyAndEncryptWithPasscode(phrase, passcode, setPasscodeState);
    // Only the passcode opens the new key as yet.
    noteBiometrics(BiometricsState.NotSet);
    return sealed;
  }
  // Wallets have come meanwhile. A new key would shut them for ever.
  if (getPasscodeState() !== PasscodeState.Set) await encryptAndStoreAppKeyWithPasscode(passcode, setPasscodeState);
  return encryptData(phrase, passcode);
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
  let choice: BiometricsChoice | undefined;
  try {
    const sealed = await biometricsElsePasscode({
      withBiometrics: () => encryptData(phrase),
      withPasscode: async () =>
        choice && choice !== 'passcode' ? null : encryptData(phrase, await step.askForPasscode()),
      async explain(problem) {
        choice = await explainBiometrics(problem, { canSetUp: true });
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

function follow(choice: BiometricsChoice, step: Step): void {
  if (choice === 'setup') step.openBiometricsSetup();
  else if (choice === 'reset') step.reset();
  else step.goBack();
}
