import { base58 } from '@scure/base';
import type { WalletAccount } from '@/core/appState/appState';
import { solanaAddressFromPublicKey } from '@/core/appState/solanaAddress';
import type { Network } from '@/core/network';
import { t } from '@/i18n/t';
import type { SolanaTransferParams } from '@/navigation/params/solana';
import type { KeysAuth } from '@/security/keys/keysAuth';
import type { Agreement } from '@/security/lock/agreement';
import { chainNow } from '@/sync/blocks/chainClock';
import { toBase64 } from '@/ton/bytes';
import { showAlert } from '@/ui/feedback/showAlert';
import { solanaPaymentText } from '@/ui/transfer/paymentText';
import { isExpired } from '../../confirm/data/objections';
import { announceUnknown, naming } from '../../data/announceOutcome';
import { continuesAnyway } from '../../data/continuesAnyway';
import { type Attempt, createPayment, type Posted } from '../../data/createPayment';
import { isPaidBefore } from './isPaidBefore';
import { openSolanaTransfers } from './openSolanaTransfers';
import type { Signer, Posted as SolanaPosted } from './signAndSend';
import { solanaErrorText } from './solanaErrors';

/** What a confirmation needs of its screen. */
interface ConfirmationScreen extends Pick<KeysAuth, 'authenticate'> {
  /** Goes on to where a transfer that is on its way leads. */
  leave(agreement: Agreement): void;
  goBack(): void;
}

type SignAndSend = (signer: Signer) => Promise<SolanaPosted>;
type OnSent = (signature: string) => void;

/** Who signs: the wallet and the network with which the screen opened. */
export interface Opening {
  account: WalletAccount;
  network: Network;
}

/** One opening of the confirmation, from Confirm to its caller's answer. */
export function createSolanaConfirmation(
  params: SolanaTransferParams,
  { account, network }: Opening,
  screen: ConfirmationScreen,
) {
  const { callback } = params;
  const isOrder = params.type === 'order';
  const { validUntil, isDue } = isOrder ? params : {};
  // Whoever asks with an order hears only of a success.
  const answer = (ok: boolean, signature: string | null) => (ok || !isOrder) && callback?.(ok, signature);
  const payment = createPayment<string>(
    { callback: callback && answer, isDue, isForPage: !isOrder && !!callback },
    { leave: screen.leave, onFailure: (error) => fail(error) },
  );
  const { signal } = payment;

  function goBack(): void {
    if (!signal.aborted) screen.goBack();
  }
  function sayAndGoBack(title: string, message?: string): void {
    showAlert(title, message, [{ text: t('common.ok'), onPress: goBack }]);
  }
  function fail(error: unknown, payment?: string): void {
    sayAndGoBack(t('transfer.solana.error.title'), naming(payment, solanaErrorText(error)));
  }

  async function send(
    attempt: Attempt,
    signAndSend: SignAndSend,
    onSent?: OnSent,
  ): Promise<Posted<string> | undefined> {
    const sender = solanaAddressFromPublicKey(account.publicKey);
    await openSolanaTransfers.prepareSigning(sender, network);
    const isRepeated = isOrder && (await isPaidBefore(params.order, sender, openSolanaTransfers.nodes(network)));
    signal.throwIfAborted();
    if (isRepeated && !(await continuesAnyway(t('transfer.solana.error.billPaid')))) return undefined;
    signal.throwIfAborted();
    const { agreement } = attempt;
    agreement.throwIfOver();
    const keys = await screen.authenticate({ selectedAccount: account, cancelable: true, agreement }).catch(() => null);
    if (!keys) return undefined;
    signal.throwIfAborted();
    if (isExpired(validUntil, chainNow() / 1000)) {
      sayAndGoBack(t('products.transactionRequest.expired'));
      return undefined;
    }
    let isTaken = false;
    const onTaken = () => {
      isTaken = true;
      attempt.onTaken?.();
    };
    const signer = { keyPair: keys.keyPair, network, transfers: openSolanaTransfers, signal };
    const { signature, content, outcome } = await signAndSend({ ...signer, ...attempt, onTaken });

    // The screen may have been left, and another payment be in its place.
    const name = solanaPaymentText(content);
    // What has failed after it was taken is told by `TransferNewsWatcher`, even after a restart.
    if (outcome.status === 'failed' && isTaken) goBack();
    else if (outcome.status === 'failed') fail(outcome.error, name);
    else if (outcome.status === 'unknown') {
      attempt.leaveAfter((buttons) => announceUnknown({ payment: name, next: outcome.final }, buttons));
    }
    const result = isOrder ? signature : toBase64(base58.decode(signature));
    return { outcome, result, onSent: () => onSent?.(signature) };
  }

  return {
    /** The request can't be shown, or can't succeed. Nobody hears of it once the screen has gone. */
    fail: (error: unknown): void => {
      if (!signal.aborted) fail(error);
    },
    close: payment.close,

    /** Signs and sends what is shown. Ends when the user may try again, and never rejects. */
    confirm: (signAndSend: SignAndSend, onSent?: OnSent): Promise<void> =>
      payment.attempt((attempt) => send(attempt, signAndSend, onSent)),
  };
}

export type SolanaConfirmation = ReturnType<typeof createSolanaConfirmation>;
