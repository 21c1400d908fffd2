/*
 * Takes one data request from the user's press to its single answer. A press finds the account by
 * the request's address, has the screen unlock its keys, signs, and leaves the screen a moment
 * later; a screen that closes first refuses instead. Both ends share isOver and one settled
 * answer, so late keys or a second press can't sign again.
 */
import { getAppState } from '@/core/appState/appState';
import { after } from '@/core/calls/after';
import { settleOnce } from '@/core/calls/settleOnce';
import { captureError, warn } from '@/core/log';
import { t } from '@/i18n/t';
import type { TonConnectSignParams } from '@/navigation/params/tonconnect';
import type { KeysAuth } from '@/security/keys/keysAuth';
import { getTimeSec } from '@/sync/blocks/chainClock';
import { domainOfApp } from '@/sync/tonconnect/appManifest';
import { Address } from '@/ton/address';
import { ErrorCodes, SendTransactionError } from '@/tonconnect/protocol';
import { signData } from '@/tonconnect/signData';

/** What a signing needs of its screen. */
export interface SigningScreen extends Pick<KeysAuth, 'authenticate'> {
  showError(message: string): void;
  leave(): void;
}

/** One request to sign data, up to its one answer: the signature, or the refusal when the screen goes without. */
export function createSigning(
  { data: { request, app, address }, callback }: TonConnectSignParams,
  screen: SigningScreen,
) {
  const answer = settleOnce(callback);
  let isOver = false;
  let callOffLeaving: (() => void) | undefined;

  async function sign(): Promise<void> {
    const asked = Address.parse(address);
    const account = getAppState().addresses.find((other) => other.address.equals(asked));
    const domain = domainOfApp(app.url);
    if (!account || !domain) throw new Error(account ? 'Invalid URL' : 'The wallet is gone');

    // A cancelled unlocking becomes null: it is only logged, and the request stays open for
    // another press.
    const keys = await screen.authenticate({ selectedAccount: account, cancelable: true }).catch(() => null);
    if (!keys) return warn('Failed to load wallet keys');
    // While the keys were opening, the screen may have closed, or another press may have signed.
    if (isOver) return;

    const { secretKey } = keys.keyPair;
    const signer = { address: asked, domain, timestamp: getTimeSec(), secretKey };
    answer({ id: request.id, result: signData(request.params[0], signer) });
    // Set only after signData has worked: if that throws, the user can still try again or refuse.
    isOver = true;
    callOffLeaving = after(50, screen.leave);
  }

  return {
    /** Never rejects. After a failure the user may try again. */
    async sign(): Promise<void> {
      try {
        if (!isOver) await sign();
      } catch (error) {
        warn('Failed to approve');
        captureError(error, 'signing:sign');
        screen.showError(t('products.tonConnect.errors.unknown'));
      }
    },

    /** The screen has gone. */
    close(): void {
      isOver = true;
      // The screen has gone already, so a leaving that is still due must not run.
      callOffLeaving?.();
      answer(new SendTransactionError(request.id, ErrorCodes.USER_REJECTS_ERROR, 'Canceled by the user'));
    },
  };
}
