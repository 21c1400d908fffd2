import { MixpanelEvent } from '@/core/analytics/events';
import { trackEvent } from '@/core/analytics/mixpanel';
import { backoff } from '@/core/calls/backoff';
import { getAddressFormatsHistory } from '@/core/preferences/addressFormats';
import { t } from '@/i18n/t';
import type { LedgerTransfer } from '@/ledger/LedgerClient.types';
import { pathFromAccountNumber } from '@/ledger/path';
import { isBlind } from '@/ledger/transferRequest';
import { handleLedgerSignError, type SignFailure } from '@/security/ledger/handleLedgerSignError';
import { tonClient } from '@/sync/chain/clients';
import type { SigningState } from '@/sync/transfers/createOpenTransfers';
import { openTransfers } from '@/sync/transfers/openTransfers';
import type { Cell } from '@/ton/cell/Cell';
import { confirmAlert } from '@/ui/feedback/confirmAlert';
import { showAlert } from '@/ui/feedback/showAlert';
import type { LoadedOrderMessage } from '../../../transfer/confirm/data/loadedTransfer';
import { invalidTransaction } from '../../../transfer/confirm/data/loadTransfer';
import { isExpired, lackOfCoins, lackOfTokens } from '../../../transfer/confirm/data/objections';
import { withTokensAtHand } from '../../../transfer/confirm/data/tokensAtHand';
import { buildLedgerTransfer, keepingExtraCurrency, latestFee } from '../../../transfer/data/buildLedgerTransfer';
import { type Caller, createPayment } from '../../../transfer/data/createPayment';
import { bounceFlag, draftOf } from '../../../transfer/data/transferRules';
import { pendingRecordOf } from './pendingRecord';
import type { PreparedTransfer } from './prepareTransfer';

/** What a signing needs of its screen. */
export interface SigningScreen {
  /** Goes on to where a transfer that is on its way leads. */
  leave(): void;
  goBack(): void;
}

type LedgerContext = SignFailure['ledgerContext'];

/** One opening of the signing screen, from "Verify on Ledger" to the one answer that its caller gets. */
export function createSigning(caller: Caller, screen: SigningScreen, ledgerAtFirst: LedgerContext) {
  let ledger = ledgerAtFirst;
  let shown: PreparedTransfer | null = null;
  const payment = createPayment(caller, { leave: screen.leave, onFailure: sayFailed, onCancelled: trackCancelled });
  const { signal } = payment;

  function goBack(): void {
    if (!signal.aborted) screen.goBack();
  }

  function sayFailed(): void {
    showAlert(t('hardwareWallet.errors.transferFailed'), undefined, [{ text: t('common.back'), onPress: goBack }]);
  }

  function sayExpired(): void {
    const { title, message } = invalidTransaction();
    showAlert(title, message, [{ text: t('common.back'), onPress: goBack }]);
  }

  function trackCancelled(): void {
    if (shown)
      trackEvent(MixpanelEvent.TransferCancel, { target: shown.order.target, amount: `${shown.order.amount}` });
  }

  /** Offers to connect when there is none. */
  function needDevice() {
    const { tonTransport, onShowLedgerConnectionError } = ledger;
    if (!tonTransport) onShowLedgerConnectionError(goBack);
    return tonTransport;
  }

  async function signAndSend(transfer: PreparedTransfer, balance: bigint): Promise<void> {
    const { order, message, wallet, network } = transfer;
    const client = needDevice();
    if (!client || !isCovered(transfer, { ...transfer.state, balance }, [message])) return;
    if (message.restricted && !(await confirmAlert('transfer.error.addressCantReceive'))) return;
    // The question of a screen that was left may still stand on the device. Our time begins when it is answered.
    await client.isAppOpen().catch(() => {});

    let chain = await readChain(transfer, signal);
    if (!chain.isActive && !order.stateInit && message.addr.balance <= 0n) {
      if (!(await confirmAlert('transfer.error.addressIsNotActive'))) return goBack();
      chain = await readChain(transfer, signal);
    }
    const { state, isActive, messages } = chain;
    if (isExpired(order.validUntil, state.now)) return sayExpired();
    if (!isCovered(transfer, state, messages)) return;

    const key = message.addr.address.toString({ testOnly: network.isTestnet });
    const lastForm = getAddressFormatsHistory()[key]?.lastUsedBounceableFormat;
    const bounce = bounceFlag(order, { isActive, lastForm, bounceable: message.addr.bounceable });
    const request = keepingExtraCurrency(transfer, { ...draftOf(order, message.addr.address, state), bounce }, state);
    const askedAt = Date.now();
    const body = await sign(transfer, request);
    if (!body) return;
    signal.throwIfAborted();
    // No wallet would take it, and the chain would need a while to say so.
    if (state.now + (Date.now() - askedAt) / 1000 >= request.timeout) return sayFailed();

    const record = pendingRecordOf(transfer, state.balance);
    await payment.post({
      transfer: buildLedgerTransfer(wallet, request, body),
      network,
      state,
      record,
      onNotSent: sayFailed,
    });
  }

  /** Null when the user has been told why not. He may try again, so the caller hears nothing yet. */
  async function sign({ addr, network }: PreparedTransfer, request: LedgerTransfer): Promise<Cell | null> {
    signal.throwIfAborted();
    const signer = { path: pathFromAccountNumber(addr.acc, network.isTestnet), publicKey: addr.publicKey };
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
    show(transfer: PreparedTransfer): void {
      shown = transfer;
    },

    /** `balance` is the wallet's as it is shown. Ends when there is nothing more to wait for, and never rejects. */
    confirm: (transfer: PreparedTransfer, balance: bigint) => payment.attempt(() => signAndSend(transfer, balance)),
  };
}

export type Signing = ReturnType<typeof createSigning>;

async function readChain({ wallet, network, message }: PreparedTransfer, signal: AbortSignal) {
  const state = await openTransfers.prepareSigning(wallet, network, signal);
  const read = () => tonClient(network).getAccountLite(state.block, message.addr.address);
  const { account } = await backoff('ledger-target', read, { signal });
  const { messages } = await withTokensAtHand({ account: wallet, network, messages: [message] }, state.block, signal);
  signal.throwIfAborted();
  return { state, messages, isActive: account.state.type === 'active' };
}

/** Says so when it isn't. `messages` tell the tokens at hand. */
function isCovered(transfer: PreparedTransfer, state: SigningState, messages: LoadedOrderMessage[]): boolean {
  const { order, message } = transfer;
  const fee = latestFee(transfer, draftOf(order, message.addr.address, state), state);
  const lack = lackOfCoins(order, fee, state.balance) ?? lackOfTokens({ messages });
  if (lack) showAlert(lack.title, lack.message);
  return !lack;
}
