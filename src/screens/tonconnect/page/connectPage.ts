/*
 * Answers a web page that wants to connect to the wallet, or to have its earlier connection back.
 * connectPage checks the request and the app's manifest, asks the user on a screen, and lets that
 * screen store the connection before it reports; restorePage only reads what is stored. Both turn
 * an error into a connect_error for the page instead of raising it, and both hold the app against
 * the address the page really has.
 */
import { extractDomain } from '@/core/links/domains';
import { captureError, errorText } from '@/core/log';
import { type TextKey, t } from '@/i18n/t';
import type { TonConnectAuthResult } from '@/navigation/params/tonconnect';
import { extensionKey } from '@/sync/apps/extensions';
import { domainOfApp, getAppManifest, maySpeakFor } from '@/sync/tonconnect/appManifest';
import { connectionsOf, findPageApp, isMadeBy, saveAppConnection } from '@/sync/tonconnect/connectedApps';
import { isConnectable } from '@/sync/tonconnect/isOwnSite';
import { isUnanswered } from '@/ton/client/http';
import { type ConnectItemReply, isRemote, TonConnectBridgeType } from '@/tonconnect/connectRecords';
import {
  asksOtherNetwork,
  type ConnectEvent,
  ConnectEventError,
  checkProtocolVersionCapability,
  ErrorCodes,
  invalidNetwork,
  verifyConnectRequest,
} from '@/tonconnect/protocol';
import { addressOf } from '../data/remoteRequest';
import type { PageContext } from './pageContext';

export type ConnectAnswer = ConnectEvent | ConnectEventError;

const connected = (items: ConnectItemReply[], { wallet }: PageContext): ConnectEvent => ({
  event: 'connect',
  payload: { items, device: wallet.device },
  id: 0,
});

function failure(error: unknown, { endpoint }: PageContext): ConnectEventError {
  captureError(error, 'useDAppBridge:connect', { endpoint });
  return new ConnectEventError(ErrorCodes.UNKNOWN_ERROR, errorText(error));
}

/** What a page asks for. Or its refusal, once the user has read why they aren't even asked. */
async function readRequest(protocolVersion: unknown, request: unknown, context: PageContext) {
  // The page gets its refusal in either case, but the user reads a notice only while mayAsk allows
  // it.
  const refuse = (answer: ConnectEventError, notice: TextKey = 'auth.apps.invalidManifestDescription') => {
    if (context.mayAsk()) context.showError(t(notice));
    return answer;
  };
  try {
    // Both checks raise on bad input, and the catch below passes their text to the page under code
    // 0.
    checkProtocolVersionCapability(protocolVersion);
    verifyConnectRequest(request);
    if (asksOtherNetwork(request, context.wallet.isTestnet)) {
      return refuse(invalidNetwork, 'products.transactionRequest.wrongNetwork');
    }
    // Its own site, as by a link. Our services are connected by their own pages alone.
    const manifest = await getAppManifest(
      request.manifestUrl,
      ({ url }) =>
        maySpeakFor(extractDomain(context.endpoint), domainOfApp(url)) || isConnectable(url, context.endpoint),
    );
    // Two failures are kept apart: an address that yields no app gets code 0, and an app this page
    // can't speak for gets code 3.
    if (!manifest) return refuse(new ConnectEventError(ErrorCodes.UNKNOWN_ERROR, 'Unknown app'));
    if (manifest === 'unfit') {
      return refuse(new ConnectEventError(ErrorCodes.MANIFEST_CONTENT_ERROR, 'App manifest content error'));
    }
    return { protocolVersion, request, manifest };
  } catch (error) {
    // With undefined, refuse falls back to its default notice, which blames the app. A request
    // that the network left unanswered has a notice of its own.
    return refuse(failure(error, context), isUnanswered(error) ? 'products.tonConnect.errors.connection' : undefined);
  }
}

/** Asks the user whether the page may connect, and stores the connection. Never rejects. */
export async function connectPage(
  protocolVersion: unknown,
  request: unknown,
  context: PageContext,
): Promise<ConnectAnswer> {
  const { wallet, message, navigation } = context;
  // Refused before the request is read, so no manifest is fetched for a hardware wallet.
  if (wallet.isLedger) {
    if (context.mayAsk()) context.showError(t('hardwareWallet.errors.unconnectable'));
    return new ConnectEventError(ErrorCodes.METHOD_NOT_SUPPORTED, 'Method is not supported');
  }
  const denied = new ConnectEventError(ErrorCodes.USER_REJECTS_ERROR, 'User denied the connection');
  const asked = await readRequest(protocolVersion, request, context);
  if (asked instanceof ConnectEventError) return asked;
  // Reading the request waits for the manifest, and the page may have lost its right to ask by
  // now.
  if (!context.mayAsk()) return denied;

  try {
    const { name, url, iconUrl } = asked.manifest;
    const app = { name, url, iconUrl, autoConnectDisabled: false, manifestUrl: asked.request.manifestUrl };
    // The error is kept for the page's answer and also raised again, so that the screen learns of
    // it. Without it, a full storage would reach the page as a denial by the user.
    let storeFault: unknown;
    const store = (replyItems: ConnectItemReply[]) => {
      try {
        const connections = [{ type: TonConnectBridgeType.Injected, origin: message.origin, replyItems }];
        saveAppConnection({ address: addressOf(wallet), app, connections });
      } catch (error) {
        storeFault = error;
        throw error;
      }
    };
    const result = await new Promise<TonConnectAuthResult>((callback) =>
      navigation.navigateConnectAuth({ type: 'callback', ...asked, store, callback }),
    );
    // The user was willing: the page mustn't hear that they declined.
    if (!result.ok && storeFault) throw storeFault;
    // A screen may bring its own refusal event; without one, ok: false means that the user said
    // no.
    if (!result.ok) return result.event ?? denied;
    return connected(result.replyItems, context);
  } catch (error) {
    return failure(error, context);
  }
}

/** The connection that the page's app has from earlier, without a question. */
export function restorePage(context: PageContext): ConnectAnswer {
  const { wallet, endpoint, message } = context;
  try {
    const address = addressOf(wallet);
    const app = findPageApp(address, endpoint);
    // An app with autoConnectDisabled is treated as one without connections, though they are still
    // stored.
    const connections = (app && !app.autoConnectDisabled && connectionsOf(address)[extensionKey(app.url)]) || [];
    if (connections.length === 0) return new ConnectEventError(ErrorCodes.UNKNOWN_APP_ERROR, 'Unknown app');
    // Another page's proof is none of its business.
    const injected = connections.find(isMadeBy(message.origin)) ?? connections.find((other) => !isRemote(other));
    // Connections exist, but all of them are remote sessions, and those aren't handed to a page.
    if (!injected) return new ConnectEventError(ErrorCodes.UNKNOWN_APP_ERROR, 'No injected connection');
    return connected(injected.replyItems, context);
  } catch (error) {
    captureError(error, 'useAutoConnect', { endpoint });
    return new ConnectEventError(ErrorCodes.UNKNOWN_ERROR, errorText(error));
  }
}
