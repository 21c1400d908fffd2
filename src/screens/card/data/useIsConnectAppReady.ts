import { extensionKey } from '@/sync/apps/extensions';
import { connectionsOf, findConnectApp, useAppsConnections, useConnectApp } from '@/sync/tonconnect/connectedApps';
import { type AppConnection, isRemote } from '@/tonconnect/connectRecords';

const hasInjected = (connections: readonly AppConnection[] = []) => connections.some((one) => !isRemote(one));

/** Whether a web app is connected to a wallet through the app's own page bridge. */
export function getIsConnectAppReady(url: string, address: string): boolean {
  const app = findConnectApp(address, url);
  return !!app && hasInjected(connectionsOf(address)[extensionKey(app.url)]);
}

/** The same for screens. By default of the selected account. */
export function useIsConnectAppReady(url: string, address?: string): boolean {
  const app = useConnectApp(address)(url);
  const connections = useAppsConnections(address);
  return !!app && hasInjected(connections[extensionKey(app.url)]);
}
