/*
 * Puts a stored request before the user once its row is pressed. The session is looked up first,
 * then the list, then whether a screen already has the request. Only when all of these allow it is
 * the request marked open and handed to `openRequest`, together with the channel that carries its
 * answer back.
 */
import { getLastReturnStrategy } from '@/core/links/lastReturnStrategy';
import { findSession } from '@/sync/tonconnect/connectedApps';
import type { AskedWallet } from '@/tonconnect/checks';
import type { PendingConnectRequest } from '@/tonconnect/connectRecords';
import { dropRequests, pendingRequestsOf } from './pendingRequests';
import { addressOf, remoteRequest } from './remoteRequest';
import { openRequest, type Screens } from './serveRequest';

interface RequestHost {
  wallet: AskedWallet;
  navigation: Screens;
  showError(message: string): void;
}

/** Puts a request of the list before the user, or answers it when it no longer holds. */
export function openPendingRequest(question: PendingConnectRequest, { wallet, navigation, showError }: RequestHost) {
  const address = addressOf(wallet);
  const found = findSession(address, question.from);
  // Without a connected app all that this client has waiting goes, not just the pressed row, and
  // nothing is posted.
  if (!found?.connectedApp) return dropRequests(address, ({ from }) => from === question.from);
  // A row can be pressed while it fades.
  if (!pendingRequestsOf(address).includes(question)) return;

  const { session, connectedApp: app } = found;
  const request = remoteRequest({ way: 'bridge', wallet, app, session, question, showError });
  if (request.openedBy()) return;
  // Has to come before `openRequest`, which may refuse and answer at once: `answer` clears only a
  // mark that is already set.
  request.markOpen();
  openRequest(question, request.channel, {
    navigateTonConnectSign: navigation.navigateTonConnectSign,
    navigateTransfer: (params) =>
      navigation.navigateTransfer({
        ...params,
        source: { type: 'tonconnect', returnStrategy: getLastReturnStrategy() },
      }),
  });
}
