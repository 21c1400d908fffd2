import { captureError } from '@/core/log';
import { storageKindKey } from '@/core/secrets/applicationKeyNames';
import {
  BiometricsState,
  biometricsState,
  getBiometricsState,
  getPasscodeState,
  PasscodeState,
} from '@/core/secrets/securityState';
import { rootStore } from '@/core/stores/rootStore';
import { storage } from '@/core/stores/storage';
import { VaultError } from './appKey';
import { type BiometricsCheckResult, checkBiometricsPermissions } from './biometricsTriage';
import { isSecretDamaged, SecureAuthenticationCancelledError } from './walletKeys';

/** Biometrics gave no key, and there is no passcode to ask for. */
export class NoWayToKeyError extends Error {
  constructor(readonly wasCancelled: boolean) {
    super('Failed to load keys');
  }
}

interface Ways<Result> {
  /** The work, with the key that the device gives once it has asked its owner. */
  withBiometrics(): Promise<Result>;
  /** Asks for the passcode, and does the work with it. */
  withPasscode(triedBiometrics: boolean): Promise<Result>;
  /** Tells the user why the device gave no key. The passcode follows unless this raises. */
  explain(problem: BiometricsCheckResult): Promise<void>;
}

/** Does work that needs the application key: by biometrics unless the user has declined them, else by the passcode. */
export async function biometricsElsePasscode<Result>(ways: Ways<Result>): Promise<Result> {
  const chosen = getBiometricsState();
  const useBiometrics = chosen === null || chosen === BiometricsState.InUse;
  const hasPasscode = () => getPasscodeState() === PasscodeState.Set;
  let wasCancelled = false;

  if (useBiometrics) {
    try {
      const result = await ways.withBiometrics();
      if (chosen === null) noteBiometrics(BiometricsState.InUse);
      return result;
    } catch (error) {
      wasCancelled = isCancellation(error);
      // The device gave the key: there is nothing else to try.
      if (isSecretDamaged(error) && !hasPasscode()) throw error;
      if (!wasCancelled) {
        const problem = await checkBiometricsPermissions(getPasscodeState(), error);
        const isToSetUp = problem === 'biometrics-setup-again';
        if (isToSetUp) noteBiometrics(BiometricsState.NotSet);
        // Whoever put biometrics off from the start never had a key there to miss.
        const hadKey = chosen !== null || storage.getString(storageKindKey) !== undefined;
        if (hadKey || !isToSetUp) await ways.explain(problem);
      }
    }
  }
  if (!hasPasscode()) throw new NoWayToKeyError(wasCancelled);
  return ways.withPasscode(useBiometrics);
}

/** What a request has found out on its way. A full device must not keep the user from the key for that. */
export function noteBiometrics(state: BiometricsState): void {
  try {
    rootStore().set(biometricsState, state);
  } catch (error) {
    captureError(error, 'keys:noteBiometrics');
  }
}

const isCancellation = (error: unknown) =>
  error instanceof SecureAuthenticationCancelledError || (error instanceof VaultError && error.outcome === 'cancelled');
