import type { WalletAccount } from '@/core/appState/appState';
import { createBackoff } from '@/core/calls/backoff';
import { settleOnce } from '@/core/calls/settleOnce';
import { captureError, errorText, warn } from '@/core/log';
import { t } from '@/i18n/t';
import { currentOwner } from '@/navigation/links/linkContext';
import type { TonConnectAuthParams } from '@/navigation/params/tonconnect';
import type { KeysAuth } from '@/security/keys/keysAuth';
import { agree } from '@/security/lock/agreement';
import { switchWallet } from '@/sync/accounts/namedWallet';
import { findOpenSession, findSession, isConnectedClient, saveAppConnection } from '@/sync/tonconnect/connectedApps';
import { fromHex } from '@/ton/bytes';
import type { KeyPair } from '@/ton/keys/sign';
import { contractFromPublicKey } from '@/ton/wallets/contractFromPublicKey';
import { type ConnectItemReply, TonConnectBridgeType } from '@/tonconnect/connectRecords';
import type { AppManifest } from '@/tonconnect/manifest';
import {
  asksOtherNetwork,
  type ConnectEvent,
  ConnectEventError,
  type ConnectRequest,
  checkProtocolVersionCapability,
  ErrorCodes,
  invalidNetwork,
  verifyConnectRequest,
} from '@/tonconnect/protocol';
import { SessionCrypto, type SessionKeyPair } from '@/tonconnect/sessionBox';
import { walletStateInitOf } from '@/tonconnect/walletStateInitOf';
import { observable } from '@/ui/feedback/observable';
import { ConnectReplyBuilder } from './ConnectReplyBuilder';
import { connectAnswer, signConnectAnswer } from './connectAnswer';
import { tonConnectDeviceInfo } from './deviceInfo';
import { clientIdOf, handleConnectDeeplink } from './handleConnectDeeplink';
import { takePlace } from './openLinks';
import { sendTonConnectResponse } from './sendTonConnectResponse';
import { endOldSessions } from './sessions';

/** A service may be down for hours, and nobody waits for it. */
const untilBack = createBackoff({ maxDelay: 60_000 });

interface Asked {
  name: string;
  url: string;
  app: AppManifest;
  request: ConnectRequest;
  /** None for a page. */
  clientSessionId?: string;
}

/** The text that tells the user why there is nothing to approve. */
export type FailureReason =
  | 'products.transactionRequest.invalidRequest'
  | 'products.transactionRequest.wrongNetwork'
  | 'products.tonConnect.errors.connection';

export type ApprovalState =
  | { type: 'loading' | 'invalid-manifest' }
  | { type: 'failed'; reason: FailureReason }
  | (Asked & { type: 'initing' })
  /** The app's wallet may have taken the place of the one in use: the screens below are still the former's. */
  | (Asked & { type: 'authorized'; hasSwitched: boolean });

/** What an approval needs of its screen. */
export interface ApprovalScreen extends Pick<KeysAuth, 'authenticate'> {
  isTestnet: boolean;
  showError(message: string): void;
  /** Takes the screen away, wherever in the stack it is. */
  close(): void;
}

const canceled = new ConnectEventError(ErrorCodes.USER_REJECTS_ERROR, 'Canceled by the user');
const invalidRequest = new ConnectEventError(ErrorCodes.BAD_REQUEST_ERROR, 'Invalid request');
const manifestNotFound = new ConnectEventError(ErrorCodes.MANIFEST_NOT_FOUND_ERROR, 'App manifest not found');
const manifestUnfit = new ConnectEventError(ErrorCodes.MANIFEST_CONTENT_ERROR, 'App manifest content error');

/** One request to connect, from its reading to the one outcome that the app hears: connected, or refused with nothing stored. */
export function createApproval(params: TonConnectAuthParams, screen: ApprovalScreen) {
  const { isTestnet } = screen;
  const state = observable<ApprovalState>({ type: 'loading' });
  const tellPage = params.type === 'callback' ? settleOnce(params.callback) : undefined;
  let isClosed = false;
  /** The connect event is on its way, and may arrive whatever the user does. */
  let isPosting = false;
  /** What an approval waits for. */
  let approving: 'keys' | 'answer' | undefined;
  /** Of all tries: an answer whose receipt is lost may have arrived. */
  let ownKeys: SessionKeyPair | undefined;
  let endLink = () => false;
  let isGivenUp = false;
  /** Another request of the same client is left, and has the one answer. */
  let isReplaced = false;

  function giveUp(): void {
    isGivenUp = true;
    if (!approving) leave();
    // The next request covers the PIN pad, which would come back after it. It goes with the screen.
    else if (approving === 'keys') screen.close();
  }

  function leave(): void {
    const now = state.get();
    // Only its own button leads from the former wallet's screens to the new one's home.
    if (now.type === 'authorized' && now.hasSwitched) return;
    close();
    screen.close();
  }

  function refuse(clientSessionId: string, response: ConnectEventError): void {
    // It may have asked twice, and stays connected.
    if (isReplaced || isConnectedClient(clientSessionId)) return;
    // With keys of its own: there is no session.
    sendTonConnectResponse({ response, sessionCrypto: new SessionCrypto(), clientSessionId });
  }

  async function read(): Promise<ApprovalState> {
    if (params.type === 'callback') {
      checkProtocolVersionCapability(params.protocolVersion);
      verifyConnectRequest(params.request);
      return initing(params.manifest, params.request);
    }
    const link = await handleConnectDeeplink(params.query, params.page);
    if (link.type === 'unreachable') {
      refuse(link.clientSessionId, manifestNotFound);
      return { type: 'failed', reason: 'products.tonConnect.errors.connection' };
    }
    if (link.type === 'handled' && asksOtherNetwork(link.request, isTestnet)) {
      refuse(link.clientSessionId, invalidNetwork);
      return { type: 'failed', reason: 'products.transactionRequest.wrongNetwork' };
    }
    if (link.type === 'handled' && link.manifest) return initing(link.manifest, link.request, link.clientSessionId);
    refuse(link.clientSessionId, link.type === 'handled' ? manifestUnfit : manifestNotFound);
    return { type: 'invalid-manifest' };
  }

  function refuseMalformed(error: unknown): ApprovalState {
    warn(`Failed to handle deeplink: ${errorText(error)}`);
    const clientSessionId = params.type === 'callback' ? undefined : clientIdOf(params.query);
    if (clientSessionId) refuse(clientSessionId, invalidRequest);
    return { type: 'failed', reason: 'products.transactionRequest.invalidRequest' };
  }

  /** Once the screen is closed and the link is read, whichever comes last. */
  function refuseUnapproved(): void {
    const asked = state.get();
    const isOpen = asked.type === 'initing' && !isPosting;
    if (!isClosed || !isOpen || !asked.clientSessionId) return;
    refuse(asked.clientSessionId, canceled);
  }

  function close(isCanceled = false): void {
    if (isClosed) return;
    isClosed = true;
    isReplaced = endLink();
    const isOpen = state.get().type === 'initing';
    tellPage?.(isOpen && isCanceled ? { ok: false, event: canceled } : { ok: false });
    refuseUnapproved();
  }

  async function connect(asked: Asked, account: WalletAccount): Promise<boolean> {
    const agreement = agree();
    const keys = await screen.authenticate({ selectedAccount: account, cancelable: true, agreement }).catch(() => null);
    if (!keys) warn('Failed to load wallet keys');
    if (!keys || isClosed) return false;
    approving = 'answer';

    const replyItems = replyItemsFor(asked, account, keys.keyPair, isTestnet);
    const { clientSessionId, name, url, app, request } = asked;
    if (!clientSessionId) {
      if (params.type === 'callback') params.store?.(replyItems);
      tellPage?.({ ok: true, replyItems });
      return true;
    }

    const { secretKey } = keys.keyPair;
    const key = fromHex(clientSessionId);
    const signed = await signConnectAnswer({ account, isTestnet, secretKey, key, endpoint: url });
    const tellService = () => connectAnswer({ ...signed, name, kind: 'tonconnect-v2' });
    const isAccepted = await tellService().catch(() => undefined);
    if (isAccepted === false) throw new Error('Connect answer refused');
    // Whose yes has run out may say it again.
    if (isClosed || !agreement.holds()) return false;

    // The app knows the wallet by the key of its first answer.
    const known = findOpenSession(signed.address, url, clientSessionId)?.sessionKeyPair;
    ownKeys ??= new SessionCrypto().keyPair();
    const sessionCrypto = new SessionCrypto(known ?? ownKeys);
    // Stored first: the app may send its first request the moment it has the event.
    const undo = saveAppConnection({
      address: signed.address,
      app: { name, url, iconUrl: app.iconUrl, autoConnectDisabled: false, manifestUrl: request.manifestUrl },
      connections: [
        { type: TonConnectBridgeType.Remote, sessionKeyPair: sessionCrypto.keyPair(), clientSessionId, replyItems },
        { type: TonConnectBridgeType.Injected, replyItems },
      ],
    });
    const device = tonConnectDeviceInfo(account.version);
    const response: ConnectEvent = { event: 'connect', payload: { items: replyItems, device } };
    isPosting = true;
    const isTaken = await sendTonConnectResponse({ response, sessionCrypto, clientSessionId });
    isPosting = false;
    if (isTaken) {
      void endOldSessions(signed.address);
      // The app needs nothing of a service that is down. It hears of the connection later, if that and this process still last.
      const tellLater = async () => findSession(signed.address, clientSessionId)?.connectedApp && tellService();
      if (isAccepted === undefined) void untilBack('connect-answer', tellLater);
      return true;
    }
    undo();
    if (isClosed) refuse(clientSessionId, canceled);
    throw new Error('Connect event not taken');
  }

  return {
    state,

    load(): Promise<void> {
      if (params.type !== 'callback') endLink = takePlace(params.query, giveUp);
      return read().catch(refuseMalformed).then(state.set).then(refuseUnapproved);
    },

    /** Never rejects. After a failure the user may try again. */
    async approve(account: WalletAccount): Promise<void> {
      const asked = state.get();
      if (asked.type !== 'initing' || isClosed) return;
      approving = 'keys';
      try {
        if (await connect(asked, account)) {
          const hasSwitched = !!asked.clientSessionId && !isClosed && putInUse(account, isTestnet);
          state.set({ ...asked, type: 'authorized', hasSwitched });
        }
      } catch (error) {
        warn('Failed to approve');
        captureError(error, 'approval:connect');
        if (!isClosed) screen.showError(t(resolveAuthError(error)));
      } finally {
        approving = undefined;
        if (isGivenUp) leave();
      }
    },

    /** The screen goes. A page hears whether that was by "Cancel". */
    close,
  };
}

export type Approval = ReturnType<typeof createApproval>;

const initing = (app: AppManifest, request: ConnectRequest, clientSessionId?: string): ApprovalState => ({
  type: 'initing',
  name: app.name,
  url: app.url,
  app,
  request,
  clientSessionId,
});

/** The bridge is heard for the wallet in use alone. False when that is this one already. */
function putInUse(account: WalletAccount, isTestnet: boolean): boolean {
  return !currentOwner(false)?.equals(account.address) && switchWallet(account, { isTestnet });
}

function replyItemsFor(asked: Asked, account: WalletAccount, keys: KeyPair, isTestnet: boolean): ConnectItemReply[] {
  const { address, init } = contractFromPublicKey(account.publicKey, account.version, isTestnet);
  const stateInit = walletStateInitOf({ init });
  const builder = new ConnectReplyBuilder(asked.request, asked.app);
  try {
    return builder.createReplyItems(address.toRawString(), keys.secretKey, keys.publicKey, stateInit, isTestnet);
  } catch (error) {
    warn('Failed to create reply items');
    throw error;
  }
}

const authErrors = new Map([
  ['Invalid key', 'invalidKey'],
  ['Invalid session', 'invalidSession'],
  ['Invalid testnet flag', 'invalidTestnetFlag'],
  ['Already completed', 'alreadyCompleted'],
  ['Connect event not taken', 'connection'],
] as const);

/** The key of the text that tells the user of a failed approval. */
export const resolveAuthError = (error: unknown) =>
  `products.tonConnect.errors.${authErrors.get(errorText(error) as never) ?? 'unknown'}` as const;
