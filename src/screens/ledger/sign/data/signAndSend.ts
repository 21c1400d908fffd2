import { MixpanelEvent } from '@/core/analytics/events';
import { trackEvent } from '@/core/analytics/mixpanel';
import type { LedgerWallet } from '@/core/appState/ledgerRecords';
import { backoff } from '@/core/calls/backoff';
import type { Network } from '@/core/network';
import { lastAddressForm } from '@/core/preferences/addressFormats';
import { type TextKey, t } from '@/i18n/t';
import type { LedgerTransfer } from '@/ledger/LedgerClient.types';
import { pathFromAccountNumber } from '@/ledger/path';
import { isBlind } from '@/ledger/transferRequest';
import type { LedgerOrder } from '@/navigation/params/transfer';
import { handleLedgerSignError, type SignFailure } from '@/security/ledger/handleLedgerSignError';
import { startCounting } from '@/sync/blocks/chainClock';
import { tonClient } from '@/sync/chain/clients';
import { openTransfers } from '@/sync/transfers/openTransfers';
import type { Cell } from '@/ton/cell/Cell';
import { asShown } from '@/ton/wallets/walletState';
import { showAlert } from '@/ui/feedback/showAlert';
import type { Press } from '../../../transfer/confirm/data/confirmation';
import type { LoadedTransfer } from '../../../transfer/confirm/data/loadedTransfer';
import { mayBeSigned, raiseObjections } from '../../../transfer/confirm/data/raiseObjections';
import { recipientsOf } from '../../../transfer/confirm/data/summary';
import { type NamedTransfer, overtakenTexts, showSetback, type Texts } from '../../../transfer/data/announceOutcome';
import { buildLedgerTransfer, keepingTheRest } from '../../../transfer/data/buildLedgerTransfer';
import { type Attempt, createPayment } from '../../../transfer/data/createPayment';
import { bounceFlag, draftOf } from '../../../transfer/data/ledgerDraft';
import { type Caller, type NotSent, postSigned } from '../../../transfer/data/postSigned';
import { pendingRecordOf } from './pendingRecord';

/** What a signing needs of its screen. */
export interface SigningScreen {
  /** What the device is asked to sign, and its account that pays, whichever is selected by then. */
  order: LedgerOrder;
  addr: LedgerWallet | undefined;
  /** Goes on to where a transfer that is on its way leads. */
  leave(): void;
  goBack(): void;
}

type LedgerContext = SignFailure['ledgerContext'];

/** What is known when "Verify on Ledger" is pressed. */
interface LedgerPress extends Pick<Press, 'balance' | 'isImpostor'> {
  /** Runs when the device has signed. */
  tellSigned(): void;
}

/** One opening of the signing screen, from "Verify on Ledger" to the one answer that its caller gets. */
export function createSigning(caller: Caller, screen: SigningScreen, ledgerAtFirst: LedgerContext) {
  const { order, addr } = screen;
  let ledger = ledgerAtFirst;
  let isShown = false;
  const payment = createPayment(caller, {
    leave: screen.leave,
    onFailure: () => sayFailed('transfer.error.gaslessFailedMessage', goBack),
    onCancelled: trackCancelled,
  });
  const { signal } = payment;

  function goBack(): void {
    if (!signal.aborted) screen.goBack();
  }

  function sayFailed(reason: TextKey, onPress?: () => void): void {
    showAlert(t('hardwareWallet.errors.transferFailed'), t(reason), [{ text: t('common.back'), onPress }]);
  }

  function sayNotSent(outcome: NotSent, { payment: name }: NamedTransfer): void {
    const texts: Texts =
      outcome.reason === 'overtaken'
        ? overtakenTexts()
        : [t('hardwareWallet.errors.transferFailed'), t('transfer.error.gaslessFailedMessage')];
    showSetback(texts, { ...outcome, payment: name }, [{ text: t('common.back'), onPress: goBack }]);
  }

  function trackCancelled(): void {
    if (isShown) trackEvent(MixpanelEvent.TransferCancel, { target: order.target, amount: `${order.amount}` });
  }

  /** Offers to connect when there is none. */
  function needDevice() {
    const { tonTransport, onShowLedgerConnectionError } = ledger;
    if (!tonTransport) onShowLedgerConnectionError(goBack);
    return tonTransport;
  }

  async function signAndSend(transfer: LoadedTransfer, press: LedgerPress, attempt: Attempt) {
    const { balance, isImpostor, tellSigned } = press;
    const client = needDevice();
    if (!client) return undefined;
    const objection = await raiseObjections(transfer, balance);
    if (objection?.title === 'transfer.error.addressIsNotActive') goBack();
    if (objection) return undefined;
    // The question of a screen that was left may still stand on the device. Our time begins when it is answered.
    await client.isAppOpen().catch(() => {});

    const { network, draft, config } = transfer;
    const state = await openTransfers.prepareSigning(draft.wallet, network, signal);
    if (!(await mayBeSigned(transfer, state, signal))) return undefined;
    const { address, bounceable } = transfer.messages[0]!.addr;
    const readTarget = () => tonClient(network).getAccountLite(state.block, address);
    const target = (await backoff('ledger-target', readTarget, { signal })).account.state;
    const bounce = bounceFlag(order, {
      isActive: target.type === 'active',
      lastForm: lastAddressForm(address, network),
      bounceable,
    });
    const payer = { wallet: draft.wallet, config };
    const seen = asShown(state, balance);
    const request = keepingTheRest(payer, { ...draftOf(order, address, state), bounce }, seen);
    attempt.agreement.throwIfOver();
    const passed = startCounting();
    const body = await sign(network, request);
    if (!body) return undefined;
    signal.throwIfAborted();
    tellSigned();
    // No wallet would take it, and the chain would need a while to say so.
    if (state.now + passed() / 1000 >= request.timeout) {
      // The user can try again at once.
      sayFailed('transfer.solana.error.blockhashExpired');
      return undefined;
    }

    const record = pendingRecordOf(order, transfer, seen.balance);
    const signed = buildLedgerTransfer(draft.wallet, request, body);
    const { onSigned } = caller;
    const recipients = recipientsOf(transfer, isImpostor);
    return postSigned({ transfer: signed, network, state, record, recipients, onSigned, sayNotSent }, attempt);
  }

  /** Null when the user has been told why not. They may try again, so the caller hears nothing yet. */
  async function sign({ isTestnet }: Network, request: LedgerTransfer): Promise<Cell | null> {
    signal.throwIfAborted();
    if (!addr) return null;
    const signer = { path: pathFromAccountNumber(addr.acc, isTestnet), publicKey: addr.publicKey };
    try {
      return (await needDevice()?.signTransaction(signer, request)) ?? null;
    } catch (error) {
      signal.throwIfAborted();
      const type = isBlind(request.payload) ? 'unsafe' : request.payload?.type;
      await handleLedgerSignError({ error, type, signal, navigation: { goBack }, ledgerContext: ledger });
      return null;
    }
  }

  return {
    isBusy: payment.isBusy,
    refuse: payment.refuse,
    close: payment.close,
    needDevice,

    /** A link may be lost and opened again at any time. */
    follow(latest: LedgerContext): void {
      ledger = latest;
    },

    /** The user is looking at this. */
    show(): void {
      isShown = true;
    },

    /** Ends when there is nothing more to wait for, and never rejects. */
    confirm: (transfer: LoadedTransfer, press: LedgerPress) =>
      payment.attempt((attempt) => signAndSend(transfer, press, attempt)),
  };
}

export type Signing = ReturnType<typeof createSigning>;
