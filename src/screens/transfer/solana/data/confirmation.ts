import { base58 } from '@scure/base';
import type { WalletAccount } from '@/core/appState/appState';
import { solanaAddressFromPublicKey } from '@/core/appState/solanaAddress';
import { settleOnce } from '@/core/calls/settleOnce';
import { captureError } from '@/core/log';
import type { Network } from '@/core/network';
import { t } from '@/i18n/t';
import type { SolanaTransferParams } from '@/navigation/params/solana';
import type { KeysAuth } from '@/security/keys/keysAuth';
import { SigningRefused } from '@/sync/transfers/createOpenTransfers';
import { toBase64 } from '@/ton/bytes';
import { once } from '@/ui/feedback/once';
import { showAlert } from '@/ui/feedback/showAlert';
import { isExpired } from '../../confirm/data/objections';
import { announceRefusedSigning, announceUnknown } from '../../data/announceOutcome';
import { openSolanaTransfers } from './openSolanaTransfers';
import type { Posted, Signer } from './signAndSend';
import { solanaErrorText } from './solanaErrors';

/** What a confirmation needs of its screen. */
interface ConfirmationScreen extends Pick<KeysAuth, 'authenticate'> {
  /** Goes on to where a transfer that is on its way leads. */
  leave(): void;
  goBack(): void;
}

type SignAndSend = (signer: Signer) => Promise<Posted>;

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
  params: SolanaTransferParams,
  { account, network }: Opening,
  screen: ConfirmationScreen,
) {
  const closing = new AbortController();
  const { signal } = closing;
  const answer = settleOnce(params.callback);
  const isOrder = params.type === 'order';
  const { validUntil, isDue } = isOrder ? params : {};
  let isConfirming = false;
  /** A transaction is out that was sent, or still may be. */
  let isPosted = false;
  /** The screen has gone or is going: nothing more is signed. */
  let isOver = false;
  /** It was the user who closed it. */
  let isDismissed = false;

  const leave = once(() => {
    isOver = true;
    if (!signal.aborted) screen.leave();
  });
  const decline = () => !isOrder && answer(false, null);

  const goBack = () => !signal.aborted && screen.goBack();
  function sayAndGoBack(title: string, message: string): void {
    showAlert(title, message, [{ text: t('common.ok'), onPress: goBack }]);
  }
  const fail = (error: unknown) => sayAndGoBack(t('transfer.solana.error.title'), solanaErrorText(error));

  /** Gives the signature once it is known to be sent. Raises only while nothing is out. */
  async function send(signAndSend: SignAndSend): Promise<string | null> {
    await openSolanaTransfers.prepareSigning(solanaAddressFromPublicKey(account.publicKey), network);
    signal.throwIfAborted();
    const keys = await screen.authenticate({ selectedAccount: account, cancelable: true }).catch(() => null);
    if (!keys) return null;
    signal.throwIfAborted();
    if (isExpired(validUntil, Date.now() / 1000)) {
      sayAndGoBack(t('transfer.error.invalidTransaction'), t('transfer.error.invalidTransactionMessage'));
      return null;
    }
    const onPost = async () => {
      if ((await isDue?.()) === false) throw new SigningRefused('wentThrough');
      signal.throwIfAborted();
      isPosted = true;
    };
    let isTaken = false;
    const onTaken = () => {
      isTaken = true;
      // Where nobody waits for the outcome, the user needn't either.
      if (!params.callback) leave();
    };
    const signer = { keyPair: keys.keyPair, network, transfers: openSolanaTransfers, signal };
    const { signature, outcome } = await signAndSend({ ...signer, onPost, onTaken, isDismissed: () => isDismissed });

    // What has failed after it was taken is told by `TransferNewsWatcher`, even after a restart.
    if (outcome.status === 'failed' && isTaken) goBack();
    else if (outcome.status === 'failed') fail(outcome.error);
    else if (outcome.status === 'unknown') {
      isOver = true;
      announceUnknown(outcome.final, [{ text: t('common.ok'), onPress: leave }]);
    }
    const final = outcome.status === 'unknown' ? await outcome.final : outcome;
    return final.status === 'sent' ? signature : null;
  }

  return {
    /** The request can't be shown. */
    fail,

    /** Signs and sends what is shown. Ends when there is nothing more to wait for, and never rejects. */
    async confirm(signAndSend: SignAndSend, onSent?: (signature: string) => void): Promise<void> {
      if (isConfirming || isOver) return;
      isConfirming = true;
      const signature = await send(signAndSend).catch((error) => {
        if (!signal.aborted && !announceRefusedSigning(error)) fail(error);
        return null;
      });
      isConfirming = false;
      isPosted = signature !== null;
      if (signature === null) {
        if (isOver) decline();
        return;
      }
      answer(true, isOrder ? signature : toBase64(base58.decode(signature)));
      try {
        onSent?.(signature);
      } catch (error) {
        // What is out is never called failed: the user would pay again.
        captureError(error, 'solanaConfirmation:sent');
      }
      leave();
    },

    /** The screen has gone. */
    close(): void {
      isDismissed = !isOver;
      isOver = true;
      closing.abort();
      if (!isPosted) decline();
    },
  };
}

export type SolanaConfirmation = ReturnType<typeof createSolanaConfirmation>;
