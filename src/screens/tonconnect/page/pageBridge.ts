/*
 * Serves the calls that a web page makes to the wallet, and remembers which page is connected. A
 * message enters through onMessage, which parses it and compares its origin; serveCall then picks
 * an operation by name and posts the outcome back to the page. The operations share lastRequestId
 * and connected, so the order in which they read and write these matters. Those wrapped in asking
 * also share one question limit.
 */
import { parseUrl } from '@/core/links/urls';
import { captureError } from '@/core/log';
import type { PageMessage } from '@/platform/pageView/types';
import { findPageApp } from '@/sync/tonconnect/connectedApps';
import { membersOf } from '@/tonconnect/checks';
import type { ConnectedApp } from '@/tonconnect/connectRecords';
import { objectToInjection, WebViewBridgeMessageType } from '@/tonconnect/pageScript';
import {
  CURRENT_PROTOCOL_VERSION,
  disconnectEvent,
  ErrorCodes,
  type RpcAnswer,
  requestIdCodec,
  SendTransactionError,
} from '@/tonconnect/protocol';
import { addressOf } from '../data/remoteRequest';
import { disconnectApp } from '../data/sessions';
import { type ConnectAnswer, connectPage, restorePage } from './connectPage';
import type { PageContext, PageHost, PageWallet } from './pageContext';
import { createQuestionLimit } from './questionLimit';
import { askFromPage, notSupported, sendSolanaFromPage } from './sendFromPage';
import { type Operations, postToPage, readCall, serveCall } from './serveCall';

/** Which page a bridge serves. */
export interface PageSource {
  url: string;
  /** Whatever page the view shows, each as itself. Otherwise only those of the origin of `url`, and all as `url`. */
  followsPage?: boolean;
}

/** The wallet's side of `quillon.tonconnect`, for as long as one screen shows pages. */
export function createPageBridge(wallet: PageWallet) {
  const address = addressOf(wallet);
  const asking = createQuestionLimit();
  let lastRequestId = 0;
  /** The page that last heard that it is connected. */
  let connected: Pick<PageContext, 'endpoint' | 'message'> | null = null;

  const appOf = ({ endpoint }: Pick<PageContext, 'endpoint'>) => findPageApp(address, endpoint);
  function end(app: ConnectedApp | null, id: number): void {
    if (app) disconnectApp(address, app.url, id);
  }

  function keep(answer: ConnectAnswer, { endpoint, message }: PageContext): ConnectAnswer {
    // Any answer other than a connect event clears the memory, so a failed restore makes
    // isConnected false too.
    connected = answer.event === 'connect' ? { endpoint, message } : null;
    return answer;
  }

  const operations: Operations<PageContext> = {
    connect: asking(async (context, protocolVersion, request) => {
      // Read before the wait: a send that arrives while the user decides can move lastRequestId
      // on, and the answer would then carry the later id.
      const id = lastRequestId;
      return keep({ ...(await connectPage(protocolVersion, request, context)), id }, context);
    }),
    restoreConnection(context) {
      lastRequestId = 0;
      return keep(restorePage(context), context);
    },
    disconnect(context) {
      connected = null;
      // Must come before the reset below, or the app would be ended with id 0.
      end(appOf(context), lastRequestId);
      lastRequestId = 0;
    },
    send: asking(send),
    sendSolanaTransaction: asking((context, base64) =>
      sendSolanaFromPage('message', base64, `${lastRequestId}`, context),
    ),
    sendSolanaVersionedTransaction: asking((context, base64) =>
      sendSolanaFromPage('versioned-transaction', base64, `${lastRequestId}`, context),
    ),
  };

  // Refusals are returned and not thrown, so serveCall reports them as fulfilled, with the error
  // as data.
  async function send(context: PageContext, request: unknown): Promise<RpcAnswer> {
    const { method, params, id: givenId } = membersOf(request);
    const id = requestIdCodec.safeParse(givenId).data ?? '';
    const earlierId = lastRequestId;
    // A blank string converts to 0, so it is ruled out first. After 7, an id of 'abc' gives NaN
    // and leaves 7 in place, while '8' makes it 8.
    if (id.trim() && Number.isFinite(Number(id))) lastRequestId = Number(id);

    const app = appOf(context);
    if (!app) return new SendTransactionError(id, ErrorCodes.UNKNOWN_APP_ERROR, 'Unknown app');
    if (method === 'disconnect') {
      // If 7 came last and this request is 8, the app is ended with 7, although lastRequestId is
      // already 8.
      end(app, earlierId);
      return { id, result: {} };
    }
    if (method !== 'sendTransaction' && method !== 'signData') return notSupported(id);
    // Only the first parameter goes on. If it is no string, or params is no array, an empty string
    // takes its place.
    const text: unknown = Array.isArray(params) && params[0];
    return askFromPage({ method, params: [typeof text === 'string' ? text : ''], id }, app, context);
  }

  const data = { deviceInfo: wallet.device, protocolVersion: CURRENT_PROTOCOL_VERSION, isWalletBrowser: true };
  return {
    script: objectToInjection({ ...data, ...operations }),

    onMessage(message: PageMessage, { url, followsPage }: PageSource, host: PageHost): void {
      const call = readCall(message);
      const page = followsPage ? message.address : url;
      // A message that is no call, or whose origin differs from the page's, is dropped without an
      // answer.
      if (!call || parseUrl(page)?.origin !== message.origin) return;
      void serveCall(call, operations, { ...host, wallet, message, endpoint: page.split('?')[0]! });
    },

    // A disconnect that comes through send leaves connected set, so the app's record is looked up
    // again here.
    isConnected: (): boolean => !!connected && !!appOf(connected),

    /** Disconnects the page's app from the wallet's side, and tells the page. */
    disconnect(): void {
      if (!connected) return;
      const { endpoint, message } = connected;
      try {
        // If this throws, connected stays set and the page is told nothing.
        end(appOf(connected), lastRequestId);
        connected = null;
        postToPage(message, { type: WebViewBridgeMessageType.event, event: disconnectEvent(lastRequestId) });
      } catch (error) {
        captureError(error, 'useDAppBridge:disconnect', { endpoint });
      }
    },
  };
}
