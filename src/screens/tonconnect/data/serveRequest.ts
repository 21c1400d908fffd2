import { settleOnce } from '@/core/calls/settleOnce';
import { captureError } from '@/core/log';
import { t } from '@/i18n/t';
import type { OrderApp, TransferParams } from '@/navigation/params/transfer';
import type { TypedNavigation } from '@/navigation/typedNavigation';
import { chainNow } from '@/sync/blocks/chainClock';
import { domainOfApp } from '@/sync/tonconnect/appManifest';
import type { Cell } from '@/ton/cell/Cell';
import {
  type AskedWallet,
  checkTonconnectSignRequest,
  checkTonconnectTxRequest,
  Refusal,
  readSignData,
  readTransfer,
} from '@/tonconnect/checks';
import type { ConnectedApp } from '@/tonconnect/connectRecords';
import { ErrorCodes, type Question, type RpcAnswer, SendTransactionError } from '@/tonconnect/protocol';

// The one road of a web app's request, from its text to its answer: decode, check, convert, screen, answer.

/** The way by which one request has come: the bridge, a link or a page. */
export interface Channel {
  wallet: AskedWallet;
  app: ConnectedApp;
  /** What the app reads when the user doesn't send its transfer. Each way has its own words, which apps may match. */
  declineText: string;
  /** Is called once. */
  answer(answer: RpcAnswer): void;
  /**
   * The request must never be offered again: it is signed, or about to be answered. While this raises, nothing is paid.
   * It isn't called again once it has worked.
   */
  drop?(): void;
  /** What will be true once the transfer has landed, and once it can't any more, in case nobody is there then to say it. */
  prepare?(message: Cell, answer: RpcAnswer, refusal: RpcAnswer): void;
  showError(message: string): void;
  /** Keeps an error of this request in the log. */
  logFault(error: unknown): void;
}

export type Screens = Pick<TypedNavigation, 'navigateTransfer' | 'navigateTonConnectSign'>;

/** Both steps at once, for a request that doesn't wait in the list. */
export function serveRequest(question: Question, channel: Channel, screens: Screens): void {
  if (admitRequest(question, channel)) openRequest(question, channel, screens);
}

/** The checks of a request that has just arrived. When they fail, it has been answered. */
export function admitRequest(question: Question, channel: Channel): boolean {
  const params = decode(question, channel);
  const check = question.method === 'signData' ? checkTonconnectSignRequest : checkTonconnectTxRequest;
  const refusal = params instanceof Refusal ? params : check(params, channel.wallet, chainNow());
  if (refusal) refuse(question, channel, refusal);
  return !refusal;
}

/** Checks what may have changed since it arrived, and asks the user. */
export function openRequest(question: Question, channel: Channel, screens: Screens): void {
  const { wallet, app } = channel;
  const params = decode(question, channel);
  const read = question.method === 'signData' ? readSignData : readTransfer;
  const asked = params instanceof Refusal ? params : read(params, wallet, chainNow());

  if (asked instanceof Refusal) {
    refuse(question, channel, asked);
  } else if ('payload' in asked) {
    const address = wallet.address.toString({ testOnly: wallet.isTestnet });
    screens.navigateTonConnectSign({
      data: { request: { method: 'signData', params: [asked.payload], id: question.id }, app, address },
      callback: settling(channel).answer,
    });
  } else {
    const order = { type: 'order', ...asked, app: requesterOf(app) } as const;
    screens.navigateTransfer({ text: null, order, ...hearTransfer(question, channel) });
  }
}

/** Who asks, for the confirmation to say. */
export const requesterOf = ({ name, url }: ConnectedApp): OrderApp => ({ title: name, domain: domainOfApp(url), url });

/** The parameters, or the refusal of what is no JSON. */
export function decode({ params }: Question, channel: Channel): unknown {
  try {
    return JSON.parse(params[0]);
  } catch (error) {
    channel.logFault(error);
    return new Refusal('Bad request', 'malformed');
  }
}

export function refuse({ id }: Question, channel: Channel, { message, notice, fault }: Refusal): void {
  if (fault) captureError(fault.error, fault.place);
  settling(channel).answer(new SendTransactionError(id, ErrorCodes.BAD_REQUEST_ERROR, message));
  if (notice === 'malformed') channel.showError(t('common.errorOccurred', { error: message }));
  else if (notice) channel.showError(t(`products.transactionRequest.${notice}`));
}

/** Makes the answer of what a confirmation reports. The app finds its transaction by the hash of the whole message. */
export function hearTransfer(
  { id }: Question,
  channel: Channel,
): Required<Pick<TransferParams, 'onSigned' | 'callback'>> {
  const { drop, answer } = settling(channel);
  const tries: { message: Cell; body: Cell }[] = [];
  const sentAs = (message: Cell | null | undefined) => ({ result: message?.toBase64() ?? '', id });
  const refusal = new SendTransactionError(id, ErrorCodes.USER_REJECTS_ERROR, channel.declineText);
  return {
    onSigned(message, body) {
      drop();
      tries.push({ message, body });
      channel.prepare?.(message, sentAs(message), refusal);
    },
    callback(ok, signed) {
      const sent = tries.find(({ body }) => signed && body.equals(signed));
      answer(ok ? sentAs(sent?.message ?? signed) : refusal);
    },
  };
}

/** The app may send its next request the moment it has an answer: this one must be gone by then, and that one stay. */
function settling(channel: Channel) {
  let isDropped = false;
  const drop = () => {
    if (!isDropped) channel.drop?.();
    isDropped = true;
  };
  const answer = settleOnce((response: RpcAnswer) => {
    try {
      drop();
    } catch (error) {
      channel.logFault(error);
    }
    channel.answer(response);
  });
  return { drop, answer };
}
