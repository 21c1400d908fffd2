/*
 * Collects links from the system, from notifications and from attribution, and hands each to
 * handleLinkReceived, where it waits until it can be opened. Links from the system and from
 * attribution also have their query parameters stored on the way, all of them or just the
 * campaign, depending on what the link is about. Taps on notifications skip that step.
 */
import { z } from 'zod';
import { setAttributionReceiver } from '@/core/analytics/attribution';
import { CachedLinking, handleLinkReceived } from '@/core/links/cachedLinking';
import { processSearchParams } from '@/core/links/campaign';
import { ownHost, productHosts, productSchemes, sharedPrefixes } from '@/core/links/linkForms';
import { isWebUrl, parseUrl, resolveSearchParams, schemeOf } from '@/core/links/urls';
import { captureError } from '@/core/log';
import { onUnlock } from '@/navigation/lockGate';
import { onLink, takeLaunchLink } from '@/platform/links';
import { isIos } from '@/platform/os';
import { marketing } from '@/platform/outside/marketing';
import { type NotificationTap, notifications } from '@/platform/outside/notifications';

/** Links that the app makes for itself are on the mainnet's host, on both networks. */
const productLink = (rest: string) => `https://${ownHost({ isTestnet: false })}/${rest}`;

/** Leads every link from outside into the slot that home empties. Call it once in a process. */
export function startLinkIntake(): void {
  onUnlock(CachedLinking.openLastLink);
  onLink(receiveLink);
  notifications.onOpened(receiveTap);
  setAttributionReceiver(handleAttribution);
  // The link that launched the app is fetched separately, after the listeners are in place.
  const link = takeLaunchLink();
  if (link) receiveLink(link);
}

/**
 * The value is a path on the product's host, so it takes the same way as a link from the system.
 */
const handleAttribution = (value: string) => receiveLink(productLink(value));

/**
 * Storing parameters is a side step: text that doesn't parse as a URL, or a failed write, still
 * reaches handleLinkReceived.
 */
export function receiveLink(link: string): void {
  try {
    const url = parseUrl(link);
    if (url) keepParams(url);
  } catch (error) {
    // The device is full. The link still opens.
    captureError(error, 'links:searchParams');
  }
  handleLinkReceived(link);
}

/** What is kept stays for good and goes to the card service: no comment of a payment, no key of a session. */
function keepParams(url: URL): void {
  const params = resolveSearchParams(url);
  if (isAboutTheProduct(url)) processSearchParams(params);
  else if (params.campaignId) processSearchParams({ campaignId: params.campaignId });
}

function isAboutTheProduct(url: URL): boolean {
  // The product's own schemes are accepted whatever their path. The tests below concern web links.
  if (productSchemes.includes(schemeOf(url))) return true;
  const path = url.pathname.toLowerCase();
  const { transfer, connect, tonConnect } = sharedPrefixes;
  // The first two prefixes must start the path, while the third counts anywhere in it, as in
  // `/a/ton-connect`.
  const isRequest = path.startsWith(transfer) || path.startsWith(connect) || path.includes(tonConnect);
  return isWebUrl(url) && productHosts.includes(url.host) && !isRequest;
}

const marketingPush = z.object({ clickUrl: z.string() });
const linkPush = z.object({ url: z.string() });
const cardPush = z.object({
  type: z.literal('nuvela-push'),
  accountId: z.string(),
  addresses: z.array(z.string()),
  eventId: z.string().optional(),
  cardId: z.string().optional(),
});

/**
 * Payload and data are read independently, and safeParse turns a wrong shape or null into
 * undefined instead of throwing. If both hold a link, the one from data is handed over last.
 */
export function receiveTap({ data, payload, action }: NotificationTap): void {
  const clickUrl = marketingPush.safeParse(payload).data?.clickUrl;
  if (isIos && clickUrl !== undefined && marketing.isPresent()) {
    marketing.trackPushClick(payload, action);
    handleLinkReceived(clickUrl);
  }
  // A ready URL goes before the card's fields, even when the data has both.
  const link = linkPush.safeParse(data).data?.url ?? linkOfCardPush(data);
  if (link !== undefined) handleLinkReceived(link);
}

function linkOfCardPush(data: unknown): string | undefined {
  const push = cardPush.safeParse(data).data;
  if (!push) return undefined;
  const query = new URLSearchParams({ accountId: push.accountId, addresses: push.addresses.join(',') });
  // An empty id is left out like a missing one. The event's id travels under the name
  // `transactionId`.
  if (push.cardId) query.append('cardId', push.cardId);
  if (push.eventId) query.append('transactionId', push.eventId);
  return productLink(`nuvela/transactions?${query}`);
}
