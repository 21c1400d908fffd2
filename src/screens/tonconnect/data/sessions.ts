import { extensionKey } from '@/core/synced/extensions';
import { connectionsOf, findConnectApp, removeConnectApp } from '@/sync/tonconnect/connectedApps';
import { updateConnections, without } from '@/sync/tonconnect/stores';
import { isRemote, type RemoteConnection } from '@/tonconnect/connectRecords';
import { disconnectEvent } from '@/tonconnect/protocol';
import { SessionCrypto } from '@/tonconnect/sessionBox';
import { keptAnswers } from './keptAnswers';
import { dropRequests } from './pendingRequests';
import { sealResponse } from './sendTonConnectResponse';

/** A cipher holds its agreed key, and goes with its connection. */
const ciphers = new WeakMap<RemoteConnection, SessionCrypto>();

function cipherOf(session: RemoteConnection): SessionCrypto {
  const cipher = ciphers.get(session) ?? new SessionCrypto(session.sessionKeyPair);
  ciphers.set(session, cipher);
  return cipher;
}

/** Raises for what the session's app hasn't sealed, and for what is no JSON. */
export const openMessage = (session: RemoteConnection, message: string): unknown =>
  JSON.parse(cipherOf(session).decrypt(message, session.clientSessionId));

/** Reaches the app even if the bridge is down now. */
export const sendTo = (session: RemoteConnection, response: object): void =>
  keptAnswers.send(
    sealResponse({ response, sessionCrypto: cipherOf(session), clientSessionId: session.clientSessionId }),
  );

/**
 * Ends all connections of the app that a URL belongs to, and tells its remote sessions, in an event with this `id`.
 * Raises, with nothing changed, while the device key can't be read.
 */
export function disconnectApp(address: string, url: string, id: number | string = 0): void {
  const app = findConnectApp(address, url);
  if (!app) return;
  const key = extensionKey(app.url);
  const sessions = connectionsOf(address)[key]?.filter(isRemote) ?? [];

  updateConnections(address, (all) => without(all, [key]));
  removeConnectApp(address, app.url);
  dropRequests(address, ({ from }) => sessions.some(({ clientSessionId }) => clientSessionId === from));
  const event = disconnectEvent(typeof id === 'number' ? id : Number.parseInt(id, 10) || 0);
  for (const session of sessions) sendTo(session, event);
}
