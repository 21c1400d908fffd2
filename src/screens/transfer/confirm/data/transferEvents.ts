/*
 * Reports to analytics how a confirmation ended. A cancelled transfer goes to Mixpanel alone,
 * while a sent one goes there first and then, unless it is a batch, on to AppsFlyer and, on
 * mainnet, to the marketing service. Both ends share one set of properties, so the two events can
 * be compared.
 */
import { AppsFlyerEvent, trackAppsFlyerEvent } from '@/core/analytics/attribution';
import { MixpanelEvent } from '@/core/analytics/events';
import { trackMaestraSent } from '@/core/analytics/marketing';
import { trackEvent } from '@/core/analytics/mixpanel';
import { toHex } from '@/ton/bytes';
import { formatUnits, fromNano } from '@/ton/coins';
import type { LoadedTransfer } from './loadedTransfer';
import { decimalsOf, totalsOf } from './summary';

/**
 * There must be at least one message. A batch has no single target, so it is reported as 'batch'.
 */
const propertiesOf = ({ messages }: LoadedTransfer) => ({
  target: messages.length > 1 ? 'batch' : messages[0]!.target,
  amount: totalsOf(messages).amount.toString(),
});

export function trackCancelled(transfer: LoadedTransfer): void {
  trackEvent(MixpanelEvent.TransferCancel, propertiesOf(transfer), transfer.network.isTestnet);
}

interface Sent {
  /** Nanotons that left the wallet. */
  amount: bigint;
  /** Of the external message. */
  hash: Uint8Array;
  /** The user's id at the card service. */
  quillonID?: string;
}

export function trackSent(transfer: LoadedTransfer, { amount, hash, quillonID }: Sent): void {
  const { messages, account, network } = transfer;
  trackEvent(MixpanelEvent.Transfer, propertiesOf(transfer), network.isTestnet);
  // A batch has no one currency to name.
  if (messages.length > 1) return;

  const { token } = messages[0]!;
  const currency = token ? (token.content?.symbol ?? '') : 'TON';
  const revenue = token?.amount ?? amount;
  // An amount of 0n is falsy, so it isn't reported as revenue.
  if (revenue) trackAppsFlyerEvent(AppsFlyerEvent.TransactionSent, { af_currency: currency, af_revenue: `${revenue}` });
  if (network.isTestnet) return;
  trackMaestraSent({
    amount: token ? formatUnits(token.amount, decimalsOf(token)) : fromNano(amount),
    currency,
    walletID: account.addressString,
    quillonID,
    transactionID: toHex(hash),
  });
}
