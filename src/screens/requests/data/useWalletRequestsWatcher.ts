/*
 * Ties the watcher to the store: its events become changes to one wallet's list and connection
 * status, which components read through atoms. The hook starts this in an effect and returns the
 * list from the store, so the last known requests stay visible while the stream is closed.
 */
import { useEffect } from 'react';
import { useAppVisible } from '@/core/lifecycle/useAppVisible';
import { type Network, useNetwork } from '@/core/network';
import { settings } from '@/core/settings';
import { rootStore } from '@/core/stores/rootStore';
import type { SocketDevice } from '@/sync/sockets/SocketLine';
import type { Address } from '@/ton/address';
import {
  requestList,
  useWalletRequests,
  type WalletRequestsConnectionStatus,
  walletRequestsConnectionState,
} from './requestLists';
import { WalletRequestsWatcher } from './WalletRequestsWatcher';
import { ownAddress, type WalletRequest } from './walletRequest';

/** Keeps the list of a wallet as the service has it, and gives the end of that. */
export function followRequests(key: string, network: Network, surroundings?: SocketDevice): () => void {
  const list = requestList(key);
  const setStatus = (status: WalletRequestsConnectionStatus) =>
    rootStore().set(walletRequestsConnectionState(key), status);

  const watcher = new WalletRequestsWatcher(settings.SERVICE_URL, key, network, surroundings);
  // Set only here. After a loss the status stays `disconnected` through the retries, until the
  // service's `connected` frame comes.
  setStatus('connecting');
  watcher.on('connected', () => setStatus('connected'));
  watcher.on('disconnected', () => setStatus('disconnected'));
  watcher.on('pending_requests', ({ requests }) => list.replaceRequests(requests));
  watcher.on('notification', ({ type, request }) => {
    if (type === 'new_request') list.addRequest(request);
    // Merged into the listed record, so fields that the answer leaves out are kept. For `expired`
    // only the status is taken over.
    if (type === 'request_response') list.updateRequest(request.requestId, request);
    if (type === 'expired') list.updateRequest(request.requestId, { status: 'expired' });
  });
  return () => watcher.stop();
}

/** A wallet's requests. Their stream is open while the caller is there and the app is in front. */
export function useWalletRequestsWatcher(address: Address): readonly WalletRequest[] {
  const network = useNetwork();
  const isActive = useAppVisible() === 'active';
  const key = ownAddress(address, network);
  // The cleanup stops the old stream when the app leaves the front or the wallet changes. Effects
  // compare by identity, so a new `network` object with equal content would also reopen it.
  useEffect(() => (isActive ? followRequests(key, network) : undefined), [key, network, isActive]);
  return useWalletRequests(key);
}
