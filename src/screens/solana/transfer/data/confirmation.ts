import { base58 } from '@scure/base';
import type { WalletAccount } from '@/core/appState/appState';
import { solanaAddressFromPublicKey } from '@/core/appState/solanaAddress';
import { settleOnce } from '@/core/calls/settleOnce';
import { captureError } from '@/core/log';
import type { Network } from '@/core/network';
import { t } from '@/i18n/t';
import type { SolanaTransferParams } from '@/navigation/params/solana';
import type { KeysAuth } from '@/security/keysAuth';
import { toBase64 } from '@/ton/bytes';
import { once } from '@/ui/feedback/once';
import { showAlert } from '@/ui/feedback/showAlert';
import { announceRefusedSigning, announceUnknown } from '../../../transfer/data/announceOutcome';
import { openSolanaTransfers } from './openSolanaTransfers';
import type { Posted, Signer } from './signAndSend';
import { solanaErrorText } from './solanaErrors';

/** What a confirmation needs of its screen. */
interface ConfirmationScreen {
  authenticate(params: { selectedAccount: WalletAccount; cancelable: true }): ReturnType<KeysAuth['authenticate']>;
  /** Goes on to where a transfer that is on its way leads. */
  leave(): void;
  goBack(): void;
}

/** Who signs: the wallet and the network with which the screen opened. */
export interface Opening {
  account: WalletAccount;
  network: Network;
}

/**
 * One opening of the confirmation, from Confirm to its caller's answer. It outlasts the screen. Whoever asks with an order
 * hears only of a success; a request gets exactly one answer.
 */
export function createSolanaConfirmation(
  { type, callback }: SolanaTransferParams,
  { account, network }: Opening,
  screen: ConfirmationScreen,
) {
  const closing = new AbortController();
  const { signal } = closing;
  const answer = settleOnce(callback);
  const isOrder = type === 'order';
  let isConfirming = false;
  /** A transaction is out that was sent, or still may be: nothing more is signed. */
  let isPosted = false;
  /** It was the user who closed the screen. */
  let isDismissed = false;

  const leave = once(() => !signal.aborted && screen.leave());
  const decline = () => !isOrder && answer(false, null);

  function fail(error: unknown): void {
    const back = { text: t('common.ok'), onPress: () => !signal.aborted && screen.goBack() };
    showAlert(t('transfer.solana.error.title'), solanaErrorText(error), [back]);
  }

  async function post(send: (signer: Signer) => Promise<Posted>): Promise<Posted | null> {
    try {
      openSolanaTransfers.ensureNoneOpen(solanaAddressFromPublicKey(account.publicKey), network);
      const keys = await screen.authenticate({ selectedAccount: account, cancelable: true }).catch(() => null);
      if (!keys || signal.aborted) return null;
      return await send({ keyPair: keys.keyPair, network, transfers: openSolanaTransfers, signal });
    } catch (error) {
      if (!signal.aborted && !announceRefusedSigning(error)) fail(error);
      return null;
    }
  }

  /** Whether it was sent in the end. */
  async function report({ outcome }: Posted): Promise<boolean> {
    if (outcome.status === 'failed') {
      fail(outcome.error);
      return false;
    }
    isPosted = true;
    if (outcome.status === 'unknown') {
      announceUnknown(outcome.final, [{ text: t('common.ok'), onPress: leave }]);
      return (await outcome.final).status === 'sent';
    }
    // He may think it cancelled, and stand before the filled send screen.
    if (isDismissed) showAlert(t('transfer.outcome.wentThrough'));
    return true;
  }

  return {
    /** The request can't be shown. */
    fail,

    /** Signs and sends what is shown. Ends when there is nothing more to wait for, and never rejects. */
    async confirm(send: (signer: Signer) => Promise<Posted>, onSent?: (signature: string) => void): Promise<void> {
      if (isConfirming || isPosted || signal.aborted) return;
      isConfirming = true;
      const posted = await post(send);
      const isSent = posted !== null && (await report(posted));
      isConfirming = false;
      if (!isSent) {
        if (signal.aborted || isPosted) decline();
        return;
      }
      answer(true, isOrder ? posted.signature : toBase64(base58.decode(posted.signature)));
      try {
        onSent?.(posted.signature);
      } catch (error) {
        // What is out is never called failed: the user would pay again.
        captureError(error, 'solanaConfirmation:sent');
      }
      leave();
    },

    /** The screen has gone. */
    close(): void {
      isDismissed = !isPosted;
      closing.abort();
      if (!isConfirming) decline();
    },
  };
}

export type SolanaConfirmation = ReturnType<typeof createSolanaConfirmation>;
