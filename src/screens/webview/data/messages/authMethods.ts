/*
 * Answers the three calls of "quillon-auth". Each reads the last authentication time when it
 * replies, so a prompt or setup that has just ended is counted.
 */
import { getCurrentAddress } from '@/core/appState/appState';
import { warn } from '@/core/log';
import { getLastAuthTimestamp, isAuthTimedOut } from '@/security/lock/lock';
import {
  dispatchAuthResponse,
  dispatchLastAuthTimeResponse,
  dispatchLockAppWithAuthResponse,
} from '../interfaces/responses';
import type { Method } from './method';

/**
 * Without the 0, a missing time would reach the page as no answer and give it an error.
 */
export const getLastAuthTime: Method = ({ reply }) => dispatchLastAuthTimeResponse(reply, getLastAuthTimestamp() ?? 0);

/** Shows only that the phone's owner is there. The keys go nowhere. */
export const authenticate: Method = async ({ host, reply }) => {
  try {
    // Within the time limit the page gets its yes without a prompt.
    if (isAuthTimedOut()) {
      await host.authContext.authenticate({ selectedAccount: getCurrentAddress(), cancelable: true, paddingTop: 32 });
    }
    dispatchAuthResponse(reply, { isAuthenticated: true, lastAuthTime: getLastAuthTimestamp() });
  } catch {
    warn('Failed to authenticate');
    // The page refuses further requests until this one is answered, so a failed prompt needs its
    // reply too.
    dispatchAuthResponse(reply, { isAuthenticated: false });
  }
};

export const lockAppWithAuth: Method = ({ host, reply }) =>
  host.navigation.navigateMandatoryAuthSetup({
    callback: (isSecured) =>
      dispatchLockAppWithAuthResponse(reply, { isSecured, lastAuthTime: getLastAuthTimestamp() }),
  });
