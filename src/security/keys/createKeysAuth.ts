import { warn } from '@/core/log';
import { getPasscodeState, PasscodeState } from '@/core/secrets/securityState';
import { t } from '@/i18n/t';
import { opened } from '@/navigation/lockGate';
import { observable } from '@/ui/feedback/observable';
import { showAlert } from '@/ui/feedback/showAlert';
import { updateLastAuthTimestamp } from '../lock/lock';
import { biometricsElsePasscode } from './biometricsElsePasscode';
import { explainBiometrics } from './explainBiometrics';
import { loadPasscodeLength, type PasscodeLength } from './keyPlace';
import { type AuthParams, AuthRejectReason, type KeysAuth } from './keysAuth';
import { sayUnreadable } from './sayUnreadable';
import {
  isSecretDamaged,
  loadWalletKeys,
  loadWalletKeysWithDelay,
  SecureAuthenticationCancelledError,
  type WalletKeys,
} from './walletKeys';

interface Host {
  /** Keeps the blur from covering the device's own prompt. */
  setAuthInProgress(on: boolean): unknown;
  logoutAndReset(full: boolean): void;
}

interface Request {
  params: AuthParams;
  resolve(keys: WalletKeys, passcode: string): void;
  /** For whoever needs the passcode alone, when it is right and the wallet's own words don't open. */
  resolveWithoutKeys?(passcode: string): void;
  reject(reason: unknown): void;
}

/** What the screen shows while a request waits for the passcode. */
export interface PasscodeOverlay {
  params: AuthParams;
  passcodeLength: PasscodeLength;
  /** The request began with biometrics, so the user may go back to them. */
  useBiometrics: boolean;
  failedPasscodes: number;
}

/** The key requests of one screen. It has one at a time, from the first prompt to the answer. */
export function createKeysAuth({ setAuthInProgress, logoutAndReset }: Host) {
  const overlay = observable<PasscodeOverlay | null>(null);
  let current: Request | null = null;
  let isMarked = false;

  const mark = (on: boolean) => {
    if (on !== isMarked) setAuthInProgress(on);
    isMarked = on;
  };
  /** Answers the request that it took off the screen. */
  const close = () => {
    const request = current;
    current = null;
    mark(false);
    if (overlay.get()) overlay.set(null);
    return request;
  };
  const succeed = (keys: WalletKeys, passcode = '') => {
    updateLastAuthTimestamp();
    close()?.resolve(keys, passcode);
  };
  const fail = (reason: unknown) => close()?.reject(reason);
  const endWithoutKeys = (error: unknown, passcode: string) => {
    const request = close();
    if (request?.resolveWithoutKeys) return request.resolveWithoutKeys(passcode);
    sayUnreadable();
    request?.reject(error);
  };

  const begin = (request: Request) => {
    fail(AuthRejectReason.InProgress);
    current = request;
  };
  const askForPasscode = ({ params }: Request, useBiometrics: boolean) =>
    overlay.set({ params, passcodeLength: loadPasscodeLength(), useBiometrics, failedPasscodes: 0 });

  const openKeys = async (request: Request) => {
    // Else the prompt would be taken for the lock screen's.
    await opened();
    const isCurrent = () => request === current;
    if (!isCurrent()) return;

    await biometricsElsePasscode({
      async withBiometrics() {
        mark(true);
        try {
          const keys = await loadKeysOf(request);
          if (isCurrent()) succeed(keys);
        } finally {
          if (isCurrent()) mark(false);
        }
      },
      async withPasscode(triedBiometrics) {
        if (!isCurrent()) return;
        mark(true);
        askForPasscode(request, triedBiometrics);
      },
      async explain(problem) {
        if (!isCurrent()) return;
        const choice = explainBiometrics(problem);
        // Only the loss of the key waits for the user. The pad comes up beneath any other alert.
        if (problem !== 'corrupted' || (await choice) !== 'reset') return;
        logoutAndReset(true);
        throw new Error('Failed to load keys, reason: storage corrupted');
      },
    });
  };

  const auth: KeysAuth = {
    authenticate: (params) =>
      new Promise((resolve, reject) => {
        const request: Request = { params, resolve, reject };
        begin(request);
        openKeys(request).catch((error) => {
          if (request !== current) return;
          if (isSecretDamaged(error)) sayUnreadable();
          fail(error);
        });
      }),
    authenticateWithPasscode: (params) =>
      new Promise((resolve, reject) => {
        const request: Request = {
          params,
          resolve: (keys, passcode) => resolve({ keys, passcode }),
          resolveWithoutKeys: (passcode) => resolve({ keys: null, passcode }),
          reject,
        };
        begin(request);
        if (getPasscodeState() === PasscodeState.Set) askForPasscode(request, false);
        else fail(AuthRejectReason.PasscodeNotSet);
      }),
  };

  return {
    auth,
    overlay,
    cancel: () => fail(AuthRejectReason.Canceled),

    /** Raises what the pad shows as a wrong code. */
    async enterPasscode(passcode: string): Promise<void> {
      const request = current;
      if (!request) return;
      if (!passcode) {
        fail(AuthRejectReason.NoPasscode);
        return;
      }
      try {
        const keys = await loadWalletKeysWithDelay(request.params.selectedAccount.secretKeyEnc, passcode);
        if (request === current) succeed(keys, passcode);
      } catch (error) {
        if (isSecretDamaged(error)) return request === current ? endWithoutKeys(error, passcode) : undefined;
        const shown = overlay.get();
        if (shown && request === current) overlay.set({ ...shown, failedPasscodes: shown.failedPasscodes + 1 });
        throw new Error('Failed to load keys');
      }
    },

    async retryBiometrics(): Promise<void> {
      const request = current;
      if (!request) return;
      try {
        const keys = await loadKeysOf(request);
        if (request === current) succeed(keys);
      } catch (error) {
        if (request !== current || error instanceof SecureAuthenticationCancelledError) return;
        showAlert(t('secure.onBiometricsError'));
        warn('Failed to load wallet keys');
      }
    },

    /** For a screen that goes away: its request stays without an answer. */
    leave: () => void close(),
  };
}

const loadKeysOf = ({ params }: Request) => loadWalletKeys(params.selectedAccount.secretKeyEnc);
