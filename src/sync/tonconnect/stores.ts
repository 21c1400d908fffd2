import type { PrimitiveAtom } from 'jotai';
import { atomWithLazy } from 'jotai/utils';
import { z } from 'zod';
import { getAppState } from '@/core/appState/appState';
import { getLedgerWallets } from '@/core/appState/ledgerRecords';
import { getIsTestnet } from '@/core/network';
import { sealedEntry } from '@/core/secrets/sealedEntry';
import { tolerantList, tolerantRecord } from '@/core/service/schemas';
import { rootStore } from '@/core/stores/rootStore';
import { readJson, storage, storagePersistence } from '@/core/stores/storage';
import { storeIfRoom } from '@/core/stores/storeIfRoom';
import { parseAddress } from '@/ton/address';
import {
  type AppConnection,
  appConnectionCodec,
  type ConnectedApp,
  connectedAppCodec,
  type PendingConnectRequest,
  pendingRequestCodec,
} from '@/tonconnect/connectRecords';

// What each wallet keeps of its web apps. An `address` is the wallet's friendly text for the current network.

/** By `extensionKey` of the app's URL. */
export type Apps = Readonly<Record<string, ConnectedApp>>;
export type Connections = Readonly<Record<string, readonly AppConnection[]>>;
type ByAddress<Value> = Readonly<Partial<Record<string, Value>>>;

const keysOf = (address: string) => ({
  connections: `${address}/connectConnectedApps`,
  apps: `${address}/tonconnect.extensions`,
  requests: `${address}/connectPendingRequests`,
  served: `${address}/connectServedRequests`,
  lastEventId: `${address}/connect_last_event_id`,
  lastEventTime: `${address}/connect_last_event_time`,
});

const appsCodec = tolerantRecord(connectedAppCodec);
const requestsCodec = tolerantList(pendingRequestCodec);
const connectionsCodec: z.ZodType<Connections> = tolerantRecord(tolerantList(appConnectionCodec));
const connectionsEntry = (address: string) =>
  sealedEntry(storagePersistence, keysOf(address).connections, connectionsCodec);

export const getConnectionsState = (address: string): Connections => connectionsEntry(address).read() ?? {};

export const getStoredConnectExtensions = (address: string): Apps =>
  readJson(storagePersistence, keysOf(address).apps, appsCodec) ?? {};

export const getPendingRequestsState = (address: string): readonly PendingConnectRequest[] =>
  readJson(storagePersistence, keysOf(address).requests, requestsCodec) ?? [];

export const getFullConnectionsMap = () => readAll(allAddresses(), getConnectionsState);
export const getFullExtensionsMap = () => readAll(allAddresses(), getStoredConnectExtensions);

// For reading. The functions below change them.
export const connectionsMapAtom = atomWithLazy(getFullConnectionsMap);
export const connectExtensionsMapAtom = atomWithLazy(getFullExtensionsMap);
export const pendingRequestsAtom = atomWithLazy(() => readAll(softwareAddresses(), getPendingRequestsState));

/** Raises, with nothing changed, while the device key can't be read. */
export function updateConnections(address: string, change: (connections: Connections) => Connections): void {
  const next = connectionsEntry(address).update((stored) => change(stored ?? {}));
  show(connectionsMapAtom, address, next);
}

export function updateApps(address: string, change: (apps: Apps) => Apps): void {
  const next = change(getStoredConnectExtensions(address));
  storagePersistence.set(keysOf(address).apps, JSON.stringify(next));
  show(connectExtensionsMapAtom, address, next);
}

export function setPendingRequests(address: string, requests: readonly PendingConnectRequest[]): void {
  storagePersistence.set(keysOf(address).requests, JSON.stringify(requests));
  show(pendingRequestsAtom, address, requests);
}

/** A bridge may bring a sealed request again at any time, and many have no end of their own. */
const MOST_SERVED = 500;

/** Marks of the last requests that were paid or answered. */
export const getServedRequests = (address: string): readonly string[] =>
  readJson(storagePersistence, keysOf(address).served, z.array(z.string())) ?? [];

export const noteServedRequest = (address: string, mark: string): void =>
  storagePersistence.set(
    keysOf(address).served,
    JSON.stringify([...getServedRequests(address), mark].slice(-MOST_SERVED)),
  );

/**
 * An app that was started while the device key couldn't be read catches up with this. Where the sessions are lost, no app is
 * called connected: its requests would never come.
 */
export function rereadConnections(): void {
  for (const address of allAddresses()) {
    if (Object.keys(rootStore().get(connectionsMapAtom)[address] ?? {}).length > 0) continue;
    if (connectionsEntry(address).isLost()) forgetConnectedApps([address]);
    const stored = getConnectionsState(address);
    if (Object.keys(stored).length > 0) show(connectionsMapAtom, address, stored);
  }
}

/**
 * Where the wallet's stream goes on with a bridge that holds messages for so many seconds. After that, all that has been heard
 * is gone there, and the id of an event isn't needed: a wrong one would have the bridge refuse the wallet, or hide every request.
 */
export function getLastEventId(address: string, heldFor: number): string | undefined {
  const { lastEventId, lastEventTime } = keysOf(address);
  const age = Date.now() - (storage.getNumber(lastEventTime) ?? 0);
  return Math.abs(age) < heldFor * 1000 ? storage.getString(lastEventId) : undefined;
}

export function setLastEventId(address: string, id: string): void {
  // It is a number. Anything else could fill the device.
  if (id.length > 100) return;
  const { lastEventId, lastEventTime } = keysOf(address);
  storeIfRoom(storage, lastEventId, id);
  storeIfRoom(storage, lastEventTime, Date.now());
}

/** Deletes all of the above for a wallet, under each of these texts of its address. Its apps aren't told. */
export function forgetConnectedApps(addresses: readonly string[]): void {
  for (const { lastEventId, lastEventTime, ...entries } of addresses.map(keysOf)) {
    for (const key of [lastEventId, lastEventTime]) storage.delete(key);
    for (const key of Object.values(entries)) storagePersistence.delete(key);
  }
  rootStore().set(connectionsMapAtom, (map) => without(map, addresses));
  rootStore().set(connectExtensionsMapAtom, (map) => without(map, addresses));
  rootStore().set(pendingRequestsAtom, (map) => without(map, addresses));
}

export const without = <Value>(record: Readonly<Record<string, Value>>, keys: readonly string[]) =>
  Object.fromEntries(Object.entries(record).filter(([key]) => !keys.includes(key)));

const show = <Value>(map: PrimitiveAtom<ByAddress<Value>>, address: string, value: Value) =>
  rootStore().set(map, (all) => ({ ...all, [address]: value }));

const readAll = <Value>(addresses: string[], read: (address: string) => Value): ByAddress<Value> =>
  Object.fromEntries(addresses.map((address) => [address, read(address)]));

const softwareAddresses = () =>
  getAppState().addresses.map(({ address }) => address.toString({ testOnly: getIsTestnet() }));

const allAddresses = () => [
  ...softwareAddresses(),
  ...getLedgerWallets().flatMap(({ address }) => parseAddress(address)?.toString({ testOnly: getIsTestnet() }) ?? []),
];
