import { captureError } from '@/core/log';
import { extensionKey } from '@/sync/apps/extensions';
import { appsOf, connectionsOf, findConnectApp, removeConnectApp } from '@/sync/tonconnect/connectedApps';
import { isOwnSite } from '@/sync/tonconnect/isOwnSite';
import { updateConnections, without } from '@/sync/tonconnect/stores';
import { type AppConnection, isRemote, type RemoteConnection } from '@/tonconnect/connectRecords';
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

export const sealFor = (session: RemoteConnection, response: object) =>
  sealResponse({ response, sessionCrypto: cipherOf(session), clientSessionId: session.clientSessionId });

/** Reaches the app even if the bridge is down now. */
export const sendTo = (session: RemoteConnection, response: object): void =>
  void keptAnswers.send(sealFor(session, response));

/**
 * Ends all connections of the app that a URL belongs to, and tells its remote sessions, in an event with this `id`. The bridge
 * holds that for minutes: a session that is away then is kept, and told when it asks again. `by` is the client that wants it.
 * Raises, with nothing changed, while the device key can't be read.
 */
export function disconnectApp(address: string, url: string, id: number | string = 0, by?: string): void {
  const app = findConnectApp(address, url);
  if (!app) return;
  const key = extensionKey(app.url);
  const remote = connectionsOf(address)[key]?.filter(isRemote) ?? [];
  const sessions = remote.filter(({ isEnded }) => !isEnded);

  const left = remote.filter(({ clientSessionId }) => clientSessionId !== by);
  const ended = left.map((session) => ({ ...session, isEnded: true }));
  updateConnections(address, (all) => ({ ...without(all, [key]), ...(ended.length > 0 && { [key]: ended }) }));
  removeConnectApp(address, app.url);
  dropRequestsOf(address, sessions);
  const event = disconnectEvent(typeof id === 'number' ? id : Number.parseInt(id, 10) || 0);
  for (const session of sessions) sendTo(session, event);
}

const dropRequestsOf = (address: string, sessions: readonly RemoteConnection[]) =>
  dropRequests(address, ({ from }) => sessions.some(({ clientSessionId }) => clientSessionId === from));

/** An app that has lost its access asks for something. Once it has heard, it isn't listened to any more. */
export function endSession(address: string, session: RemoteConnection): void {
  sendTo(session, disconnectEvent(0));
  dropSessions(address, [session]);
}

function dropSessions(address: string, sessions: readonly RemoteConnection[]): void {
  const ids = new Set(sessions.map(({ sessionKeyPair }) => sessionKeyPair.publicKey));
  const stays = (connection: AppConnection) => !isRemote(connection) || !ids.has(connection.sessionKeyPair.publicKey);
  updateConnections(address, (all) =>
    Object.fromEntries(Object.entries(all).map(([key, connections]) => [key, connections.filter(stays)])),
  );
  dropRequestsOf(address, sessions);
}

/** The stream names every session in its address, of which some servers read no more than 8 KB. */
const MOST_SESSIONS = 100;

/**
 * Many an app makes a session at each connection, and drops the last without a word. The newest of all always stays. One in
 * the name of our own services never does: whoever has it is a stranger. Never raises.
 */
export const endOldSessions = (address: string): Promise<void> =>
  endOldest(address).catch((error) => captureError(error, 'endOldSessions'));

async function endOldest(address: string): Promise<void> {
  const apps = Object.entries(connectionsOf(address)).map(([key, connections]) => {
    const { url = '', date = 0 } = appsOf(address)[key] ?? {};
    return { url, date, sessions: connections.filter(isRemote) };
  });
  const ended = apps.flatMap(({ url, sessions }) => (isOwnSite(url) ? sessions.splice(0) : []));
  for (let count = apps.flatMap(({ sessions }) => sessions).length; count > MOST_SESSIONS; count--) {
    const [largest] = apps.sort((a, b) => b.sessions.length - a.sessions.length || a.date - b.date);
    ended.push(largest!.sessions.shift()!);
  }
  if (ended.length === 0) return;

  dropSessions(address, ended);
  // There may be hundreds. At once, they would hold up the screen, and without a network all try again and again.
  for (const session of ended) await keptAnswers.send(sealFor(session, disconnectEvent(0)));
}
