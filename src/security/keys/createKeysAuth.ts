import { warn } from '@/core/log';
import { getPasscodeState, PasscodeState } from '@/core/secrets/securityState';
import { t } from '@/i18n/t';
import { opened } from '@/navigation/lockGate';
import { observable } from '@/ui/feedback/observable';
import { showAlert } from '@/ui/feedback/showAlert';
import { type Agreement, agree } from '../lock/agreement';
import { updateLastAuthTimestamp } from '../lock/lock';
import { biometricsElsePasscode } from './biometricsElsePasscode';
import { explainBiometrics } from './explainBiometrics';
import { hasPasscodeCopy } from './keyPlace';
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
  /** The request began with biometrics, so the user may go back to them. */
  useBiometrics: boolean;
  failedPasscodes: number;
}

/** The key requests of one screen. It has one at a time, from the first prompt to the answer. */
export function createKeysAuth({ setAuthInProgress, logoutAndReset }: Host) {
  const overlay = observable<PasscodeOverlay | null>(null);
  let current: Request | null = null;
  /** What the user wants the present keys for. The pad doesn't say it: one that was left standing could be for anything. */
  let agreement: Agreement;
  let stopWatching = () => {};
  let isMarked = false;

  const mark = (on: boolean) => {
    if (on !== isMarked) setAuthInProgress(on);
    isMarked = on;
  };
  /** Answers the request that it took off the screen. */
  const close = () => {
    const request = current;
    current = null;
    stopWatching();
    mark(false);
    if (overlay.get()) overlay.set(null);
    return request;
  };
  const fail = (reason: unknown) => close()?.reject(reason);
  const cancel = () => fail(AuthRejectReason.Canceled);
  /** The phone may have slept since the user answered. */
  const isInTime = (request: Request): boolean => {
    if (request !== current) return false;
    if (agreement.holds()) return true;
    cancel();
    return false;
  };
  const succeed = (request: Request, answer: Agreement, keys: WalletKeys, passcode = '') => {
    if (!isInTime(request)) return;
    updateLastAuthTimestamp(answer.age);
    close();
    request.resolve(keysFor(agreement, keys), passcode);
  };
  const endWithoutKeys = (request: Request, error: unknown, passcode: string) => {
    if (!isInTime(request)) return;
    close();
    if (request.resolveWithoutKeys) return request.resolveWithoutKeys(passcode);
    sayUnreadable();
    request.reject(error);
  };

  const begin = (request: Request) => {
    fail(AuthRejectReason.InProgress);
    current = request;
  };
  const cancelInTime = ({ params }: Request) => {
    agreement = params.agreement ?? agree();
    if (agreement.holds()) stopWatching = agreement.onEnd(cancel);
    else cancel();
  };
  const askForPasscode = ({ params }: Request, useBiometrics: boolean) =>
    overlay.set({ params, useBiometrics, failedPasscodes: 0 });

  const openByBiometrics = async (request: Request) => {
    const answer = agree();
    succeed(request, answer, await loadWalletKeys(request.params.selectedAccount.secretKeyEnc));
  };

  const openKeys = async (request: Request) => {
    // Else the prompt would be taken for the lock screen's.
    await opened();
    const isCurrent = () => request === current;
    if (isCurrent()) cancelInTime(request);
    if (!isCurrent()) return;

    await biometricsElsePasscode({
      async withBiometrics() {
        mark(true);
        try {
          await openByBiometrics(request);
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
        if (getPasscodeState() !== PasscodeState.Set) return fail(AuthRejectReason.PasscodeNotSet);
        askForPasscode(request, false);
        cancelInTime(request);
      }),
  };

  return {
    auth,
    overlay,
    cancel,

    /** Raises what the pad shows as a wrong code. */
    async enterPasscode(passcode: string): Promise<void> {
      const request = current;
      if (!request) return;
      if (!passcode) {
        fail(AuthRejectReason.NoPasscode);
        return;
      }
      const answer = agree();
      try {
        const keys = await loadWalletKeysWithDelay(request.params.selectedAccount.secretKeyEnc, passcode);
        succeed(request, answer, keys, passcode);
      } catch (error) {
        if (isSecretDamaged(error)) return endWithoutKeys(request, error, passcode);
        if (!hasPasscodeCopy()) {
          sayUnreadable();
          if (request === current) fail(error);
          return;
        }
        const shown = overlay.get();
        if (shown && request === current) overlay.set({ ...shown, failedPasscodes: shown.failedPasscodes + 1 });
        throw new Error('Failed to load keys');
      }
    },

    async retryBiometrics(): Promise<void> {
      const request = current;
      if (!request) return;
      try {
        await openByBiometrics(request);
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

/** They sign nothing any more once the user's yes is over. */
const keysFor = ({ throwIfOver }: Agreement, { keyPair, mnemonics }: WalletKeys): WalletKeys => ({
  keyPair: {
    publicKey: keyPair.publicKey,
    get secretKey() {
      throwIfOver();
      return keyPair.secretKey;
    },
  },
  mnemonics,
});
