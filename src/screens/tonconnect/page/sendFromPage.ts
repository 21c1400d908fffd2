/*
 * Turns a page's request into a screen where the user decides, and the decision into an answer for
 * the page. Both senders first refuse what the wallet can't do or may not ask now, then return a
 * promise that stays pending until the opened flow calls back. Refusals are resolved values, not
 * rejections.
 */
import { domainOf } from '@/core/links/domains';
import { captureError } from '@/core/log';
import type { ConnectedApp } from '@/tonconnect/connectRecords';
import { ErrorCodes, type Question, type RpcAnswer, SendTransactionError } from '@/tonconnect/protocol';
import { type Channel, serveRequest } from '../data/serveRequest';
import { serveLedgerTransfer } from './ledgerTransfer';
import { PAGE_DECLINE, type PageContext } from './pageContext';

export const notSupported = (id: string) =>
  new SendTransactionError(id, ErrorCodes.BAD_REQUEST_ERROR, 'Method is not supported');

const rejected = (id: string) => new SendTransactionError(id, ErrorCodes.USER_REJECTS_ERROR, PAGE_DECLINE);

/** A connected page asks for a transfer or a signature. */
export async function askFromPage(question: Question, app: ConnectedApp, context: PageContext): Promise<RpcAnswer> {
  const { wallet, endpoint, navigation, showError } = context;
  const { method, id } = question;
  // Comes before the mayAsk check, so a hardware wallet reports signData as unsupported even when
  // the user can't be asked.
  if (wallet.isLedger && method === 'signData') return notSupported(id);
  if (!context.mayAsk()) return rejected(id);

  return new Promise((answer) => {
    const logFault = (error: unknown) => captureError(error, `useDAppBridge:${method}`, { endpoint, requestId: id });
    // The promise settles through answer, which the flow that receives this channel has to call.
    const channel: Channel = { wallet, app, declineText: PAGE_DECLINE, answer, showError, logFault };
    if (wallet.isLedger) return serveLedgerTransfer(question, channel, context);
    serveRequest(question, channel, {
      navigateTonConnectSign: navigation.navigateTonConnectSign,
      // Placed after the spread, so back is 1 whatever params holds.
      navigateTransfer: (params) => navigation.navigateTransfer({ ...params, back: 1 }),
    });
  });
}

/** Needs no connection: the user confirms each one. `base64` is a message, or a whole transaction. */
export async function sendSolanaFromPage(
  type: 'message' | 'versioned-transaction',
  base64: unknown,
  id: string,
  { wallet, endpoint, navigation, mayAsk }: PageContext,
): Promise<RpcAnswer> {
  // All three cases look to the page like a refusal by the user, and no screen opens.
  if (wallet.isLedger || typeof base64 !== 'string' || !mayAsk()) return rejected(id);
  return new Promise((answer) => {
    // When ok is false the result is ignored and the page gets the refusal.
    const callback = (ok: boolean, result: string | null) => answer(ok ? { result, id } : rejected(id));
    const app = { domain: domainOf(endpoint) };
    navigation.navigateSolanaTransfer(
      type === 'message' ? { type, message: base64, app, callback } : { type, transaction: base64, app, callback },
    );
  });
}
