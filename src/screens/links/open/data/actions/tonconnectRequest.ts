/*
 * Takes a request that an app has encrypted for an existing session and brings it to the transfer
 * screen. The checks run from the outside in: first the receiving account and the deadline, which
 * are readable in the link, then the session, and last the decrypted message. After that the
 * request is served through the same code as other remote requests, with a callback that first
 * moves to the right wallet if needed.
 */
import type { ResolvedUrl } from '@/core/links/resolvedUrl';
import { t } from '@/i18n/t';
import { currentOwner, type LinkContext, refuseLink, showError } from '@/navigation/links/linkContext';
import type { TransferParams } from '@/navigation/params/transfer';
import { addressOf, askedWallet, remoteRequest } from '@/screens/tonconnect/data/remoteRequest';
import { serveRequest } from '@/screens/tonconnect/data/serveRequest';
import { openMessage } from '@/screens/tonconnect/data/sessions';
import { currentAccounts, switchWallet } from '@/sync/accounts/namedWallet';
import { chainNow } from '@/sync/blocks/chainClock';
import { findSession } from '@/sync/tonconnect/connectedApps';
import { parseAddress } from '@/ton/address';
import type { RemoteConnection } from '@/tonconnect/connectRecords';
import { tonconnectRpcReqScheme } from '@/tonconnect/protocol';

/** Opens the transfer that a connected app has sealed into a link, for the wallet that the link names. */
export function tryResolveTonconnectRequest({ query }: ResolvedUrl<'tonconnect-request'>, context: LinkContext) {
  const { navigation, network } = context;
  const tell = (message: string) => showError(context, message);

  const to = parseAddress(query.to);
  if (!to) return refuseLink(context);
  const account = currentAccounts().addresses.find(({ address }) => address.equals(to));
  if (!account) return tell(t('products.transactionRequest.invalidFrom'));
  // The link counts in seconds and chainNow in milliseconds. A deadline equal to now has passed,
  // and written as a negation the test also turns away NaN.
  if (!(query.validUntil > chainNow() / 1000)) return tell(t('products.transactionRequest.expired'));

  const wallet = askedWallet(account, network);
  const found = findSession(addressOf(wallet), query.from);
  if (!found?.connectedApp) return tell(t('products.transactionRequest.noConnection'));
  const { session, connectedApp: app } = found;
  const question = readSealed(session, query.message);
  // A message that can't be read gives null and is refused here, together with every method but
  // this one.
  if (question?.method !== 'sendTransaction') return refuseLink(context);

  const request = remoteRequest({ way: 'link', wallet, app, session, question, showError: tell });
  // A request that is already open needs no message. One that was served, whether by link or over
  // the bridge, must not be served a second time.
  if (request.openedBy()) return;
  if (request.wasServed('link') || request.wasServed('bridge')) {
    return tell(t('products.tonConnect.errors.alreadyCompleted'));
  }

  const navigateTransfer = ({ order, ...rest }: TransferParams) => {
    // The earlier deadline wins: 1000 in the order and 900 in the link give 900. An order without
    // one takes the link's.
    const validUntil = Math.min(order.validUntil ?? query.validUntil, query.validUntil);
    const params = { ...rest, order: { ...order, validUntil }, link: context.link };
    // Over a hardware wallet's home this is false even if the account is the selected software
    // wallet, so the transfer then goes by way of a new home.
    const isInUse = !context.isLedger && currentOwner(false)?.equals(to);
    if (!isInUse) switchWallet(account, network);
    request.markOpen();
    if (isInUse) navigation.navigateTransfer(params);
    else navigation.navigateAndReplaceHome({ navigateTo: { type: 'tonconnect-request', request: params } });
  };
  serveRequest(question, request.channel, {
    navigateTransfer,
    navigateTonConnectSign: navigation.navigateTonConnectSign,
  });
}

/**
 * Failed decryption and a message of the wrong shape both end as null, so the caller has one case
 * to handle.
 */
function readSealed(session: RemoteConnection, message: string) {
  try {
    return tonconnectRpcReqScheme.parse(openMessage(session, message));
  } catch {
    return null;
  }
}
