import { Currency } from '@/core/money/assets';
import type { Network } from '@/core/network';
import type { SimpleTransferParams, SolanaSimpleTransferParams } from '@/navigation/params/transfer';
import { isSolanaAddress } from '@/solana/address';
import type { Owner } from '@/sync/exchange/marks';
import type { ChangellyTransaction } from '@/sync/exchange/orderRecords';
import { usdcMint } from '@/sync/jettons/solanaTokens';
import { type Address, parseAddress, parseFriendlyAddress } from '@/ton/address';
import { decimalsIn, unitsOf } from './decimals';
import { payableUntil } from './orders';
import { getOrderState } from './vocabulary';

/** What the app can pay by itself. */
const ownAssets = new Map<string, { decimals: number; isOnSolana?: true }>([
  [Currency.Ton, { decimals: 9 }],
  [Currency.UsdTon, { decimals: 6 }],
  [Currency.Sol, { decimals: 9, isOnSolana: true }],
  [Currency.UsdcSol, { decimals: 6, isOnSolana: true }],
]);

/**
 * In billionths whatever the asset, as the send screens take it. Undefined unless the asset can pay exactly that, to an
 * address of its own chain: the send screen goes by the address, and would offer the other chain's coin.
 */
function depositAmount({ fromCurrency, amountExpectedFrom, payinAddress }: ChangellyTransaction): bigint | undefined {
  const asset = ownAssets.get(fromCurrency);
  const text = amountExpectedFrom ?? '';
  if (!asset || decimalsIn(text.replace(/0+$/, '')) > asset.decimals) return undefined;
  const isOnItsChain = asset.isOnSolana ? isSolanaAddress(payinAddress) : !!parseFriendlyAddress(payinAddress);
  return (isOnItsChain && unitsOf(text, 9)) || undefined;
}

/** A link can name anybody's order. Only one that pays out to the wallet is in its list, and so keeps its mark. */
export function paysOutTo({ payoutAddress }: ChangellyTransaction, { wallet, solanaAddress }: Owner): boolean {
  const own = parseAddress(wallet);
  return payoutAddress === solanaAddress || (!!own && !!parseAddress(payoutAddress)?.equals(own));
}

interface Standing {
  /** It pays out to the wallet in use. */
  isOwn: boolean;
  /** The order has its mark, or its deposit is on the way. */
  isPaid: boolean;
  isExpired: boolean;
}

export interface Situation extends Standing {
  isLedger: boolean;
  isAfterCreation: boolean;
}

/**
 * Whether the exchange still waits for a deposit of the user's. What comes to the address at any other time is lost, and
 * what pays a stranger's order is gone.
 */
export const awaitsDeposit = ({ status }: ChangellyTransaction, { isOwn, isPaid, isExpired }: Standing): boolean =>
  isOwn && getOrderState(status).isInitial && !isPaid && !isExpired;

export type OrderButton = 'send' | 'continue' | 'close' | 'support';

/** From top to bottom. */
export function buttonsOf(order: ChangellyTransaction, situation: Situation): OrderButton[] {
  const { isLedger, isAfterCreation } = situation;
  const lacksWallet = isLedger && ownAssets.get(order.fromCurrency)?.isOnSolana;
  if (awaitsDeposit(order, situation) && !lacksWallet && depositAmount(order)) return ['send', 'close'];
  // Closing an order that has been paid would cost the user the deposit.
  const mayBeClosed = awaitsDeposit(order, { ...situation, isExpired: false });
  if (isAfterCreation) return mayBeClosed ? ['continue', 'close'] : ['continue'];
  return mayBeClosed ? ['close', 'support'] : ['support'];
}

/** What its payer goes by. */
export const termsOf = ({ id, payinAddress, fromCurrency, amountExpectedFrom }: ChangellyTransaction): string =>
  [id, payinAddress, fromCurrency, amountExpectedFrom].join(' ');

/** Whether "Send" pays the order as it is now. It doesn't on terms that the user hasn't seen. */
export const mayBePaid = (latest: ChangellyTransaction, shown: ChangellyTransaction, situation: Situation): boolean =>
  termsOf(latest) === termsOf(shown) && buttonsOf(latest, situation).includes('send');

export type DepositForm =
  { chain: 'ton'; params: SimpleTransferParams } | { chain: 'solana'; params: SolanaSimpleTransferParams };

/** The send screen that pays the order. Null without an amount, and for USDT while the owner's jetton wallet isn't known. */
export function depositFormOf(
  order: ChangellyTransaction,
  network: Network,
  dollars: { master: Address; wallet?: Address } | null,
): DepositForm | null {
  const { fromCurrency, payinAddress: target } = order;
  const amount = depositAmount(order);
  if (!amount) return null;
  const validUntil = payableUntil(order.expiresAt);
  if (ownAssets.get(fromCurrency)?.isOnSolana) {
    const token = fromCurrency === Currency.UsdcSol ? usdcMint(network) : undefined;
    return { chain: 'solana', params: { target, amount: `${amount}`, token, validUntil } };
  }
  const params = { target, amount, comment: null, stateInit: null, validUntil };
  if (fromCurrency === Currency.Ton) return { chain: 'ton', params };
  if (!dollars?.wallet) return null;
  return {
    chain: 'ton',
    params: { ...params, asset: { type: 'jetton', master: dollars.master, wallet: dollars.wallet } },
  };
}
