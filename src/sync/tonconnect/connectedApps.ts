import { useAtomValue } from 'jotai';
import { useSelectedAccount } from '@/core/appState/appStateAtom';
import { parseUrl } from '@/core/links/urls';
import { captureError } from '@/core/log';
import { rootStore } from '@/core/stores/rootStore';
import { type AppConnection, type ConnectedApp, isRemote, type RemoteConnection } from '@/tonconnect/connectRecords';
import { matchApp } from '@/tonconnect/matchApp';
import { extensionKey } from '../apps/extensions';
import {
  type Apps,
  type Connections,
  connectExtensionsMapAtom,
  connectionsMapAtom,
  updateApps,
  updateConnections,
  without,
} from './stores';

// An `address` is the wallet's friendly text for the current network. Hooks take the selected wallet without one.

const NONE = {};

export const appsOf = (address: string): Apps => rootStore().get(connectExtensionsMapAtom)[address] ?? NONE;
export const connectionsOf = (address: string): Connections => rootStore().get(connectionsMapAtom)[address] ?? NONE;

export function useTonConnectExtensions(address?: string): Apps {
  const selected = useSelectedAccount()?.addressString ?? '';
  return useAtomValue(connectExtensionsMapAtom)[address ?? selected] ?? NONE;
}

export function useAppsConnections(address?: string): Connections {
  const selected = useSelectedAccount()?.addressString ?? '';
  return useAtomValue(connectionsMapAtom)[address ?? selected] ?? NONE;
}

/** The connected app that a URL belongs to. */
export const findConnectApp = (address: string, url: string) => matchApp(Object.values(appsOf(address)), url);

export const isMadeBy = (origin: string) => (connection: AppConnection) =>
  !isRemote(connection) && connection.origin === origin;

/** The connected app that a page speaks for. Its address may be another: then a page of the same origin has connected it. */
export function findPageApp(address: string, page: string): ConnectedApp | null {
  const found = findConnectApp(address, page);
  const origin = parseUrl(page)?.origin;
  if (found || !origin) return found;
  const connections = connectionsOf(address);
  const own = Object.entries(appsOf(address)).filter(([key]) => connections[key]?.some(isMadeBy(origin)));
  return own.map(([, app]) => app).sort((a, b) => b.date - a.date)[0] ?? null;
}

export function useConnectApp(address?: string): (url: string) => ConnectedApp | null {
  const apps = useTonConnectExtensions(address);
  return (url) => matchApp(Object.values(apps), url);
}

export const remoteSessionsIn = (connections: Connections): RemoteConnection[] =>
  Object.values(connections).flat().filter(isRemote);

export interface AppSession {
  session: RemoteConnection;
  /** Null once it has lost its access. */
  connectedApp: ConnectedApp | null;
}

function sessionIn(apps: Apps, connections: Connections, clientSessionId: string): AppSession | null {
  const found = Object.entries(connections).flatMap(([key, list]) =>
    list
      .filter(isRemote)
      .filter((session) => session.clientSessionId === clientSessionId)
      .map((session) => ({ session, connectedApp: (!session.isEnded && apps[key]) || null })),
  );
  return found.findLast(({ connectedApp }) => connectedApp) ?? found[0] ?? null;
}

/** The session that an app's client id names. Of several apps with one id, the last. */
export const findSession = (address: string, clientSessionId: string) =>
  sessionIn(appsOf(address), connectionsOf(address), clientSessionId);

/** What the app at this URL has under a client id, unless it has lost its access. */
export function findOpenSession(address: string, url: string, clientSessionId: string): RemoteConnection | null {
  const key = extensionKey(url);
  const own = { [key]: connectionsOf(address)[key] ?? [] };
  const found = sessionIn(appsOf(address), own, clientSessionId);
  return found?.connectedApp ? found.session : null;
}

/** Whether any wallet of the device has an open session with this client. */
export const isConnectedClient = (clientSessionId: string): boolean =>
  Object.keys(rootStore().get(connectionsMapAtom)).some(
    (address) => findSession(address, clientSessionId)?.connectedApp,
  );

export function useConnectAppByClientSessionId(): (clientSessionId: string) => AppSession | null {
  const apps = useTonConnectExtensions();
  const connections = useAppsConnections();
  return (clientSessionId) => sessionIn(apps, connections, clientSessionId);
}

export interface NewConnection {
  address: string;
  app: Omit<ConnectedApp, 'date'>;
  connections: readonly AppConnection[];
}

/**
 * Files an app, and adds connections to those that it has; a remote one takes the place of an earlier one with its client id.
 * Raises, with nothing stored, when they can't be kept. Gives what takes it all back, unless the app has been saved again or
 * disconnected since.
 */
export function saveAppConnection({ address, app, connections }: NewConnection): () => void {
  const key = extensionKey(app.url);
  const earlierApp = appsOf(address)[key];
  const clientIds = connections.filter(isRemote).map(({ clientSessionId }) => clientSessionId);
  const stays = (connection: AppConnection) => !isRemote(connection) || !clientIds.includes(connection.clientSessionId);

  let earlier: readonly AppConnection[] | undefined;
  updateConnections(address, (all) => {
    earlier = all[key];
    return { ...all, [key]: [...(earlier?.filter(stays) ?? []), ...connections] };
  });
  const restoreConnections = () => updateConnections(address, (all) => withEntry(all, key, earlier));

  const { name, iconUrl, autoConnectDisabled, manifestUrl } = app;
  const record = { url: earlierApp?.url ?? app.url, name, iconUrl, autoConnectDisabled, manifestUrl, date: Date.now() };
  try {
    updateApps(address, (apps) => ({ ...apps, [key]: record }));
  } catch (error) {
    restoreConnections();
    throw error;
  }
  return () => {
    if (appsOf(address)[key]?.date !== record.date) return;
    restoreConnections();
    updateApps(address, (apps) => withEntry(apps, key, earlierApp));
  };
}

/** Removes the record of the app with this very URL. Its connections stay: `disconnectApp` is what ends them. */
export function removeConnectApp(address: string, url: string): void {
  const key = extensionKey(url);
  if (appsOf(address)[key]) updateApps(address, (apps) => without(apps, [key]));
}

/** The pages of the app at this URL's origin have to ask again. Its remote sessions stay. */
export function removeInjectedConnection(address: string, url: string): void {
  try {
    const key = extensionKey(new URL(url).origin);
    if (!appsOf(address)[key]) return;
    updateConnections(address, (all) => withEntry(all, key, all[key]?.filter(isRemote)));
  } catch (error) {
    captureError(error, 'useRemoveInjectedConnection:parseUrl', { endpoint: url });
  }
}

const withEntry = <Value>(record: Readonly<Record<string, Value>>, key: string, value: Value | undefined) =>
  value ? { ...record, [key]: value } : without(record, [key]);
