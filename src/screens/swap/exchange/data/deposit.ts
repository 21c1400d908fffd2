import { Currency } from '@/core/money/assets';
import type { Network } from '@/core/network';
import type { SimpleTransferParams, SolanaSimpleTransferParams } from '@/navigation/params/transfer';
import type { ChangellyTransaction } from '@/sync/exchange/records';
import { usdcMint } from '@/sync/jettons/solanaTokens';
import type { Address } from '@/ton/address';
import { decimalsIn, unitsOf } from './decimals';
import { expiryOf } from './orders';
import { getOrderState } from './vocabulary';

/** What the app can pay by itself. */
const ownAssets = new Map<string, { decimals: number; isOnSolana?: true }>([
  [Currency.Ton, { decimals: 9 }],
  [Currency.UsdTon, { decimals: 6 }],
  [Currency.Sol, { decimals: 9, isOnSolana: true }],
  [Currency.UsdcSol, { decimals: 6, isOnSolana: true }],
]);

/** In billionths whatever the asset, as the send screens take it. Undefined unless the asset can pay exactly that. */
function depositAmount({ fromCurrency, amountExpectedFrom }: ChangellyTransaction): bigint | undefined {
  const asset = ownAssets.get(fromCurrency);
  const text = amountExpectedFrom ?? '';
  if (!asset || decimalsIn(text.replace(/0+$/, '')) > asset.decimals) return undefined;
  return unitsOf(text, 9) || undefined;
}

export interface Situation {
  /** The order has its mark, or its deposit is on the way. */
  isPaid: boolean;
  isExpired: boolean;
  isLedger: boolean;
  isAfterCreation: boolean;
}

export type OrderButton = 'send' | 'continue' | 'close' | 'support';

/** From top to bottom. */
export function buttonsOf(order: ChangellyTransaction, situation: Situation): OrderButton[] {
  const { isPaid, isExpired, isLedger, isAfterCreation } = situation;
  const isUnpaid = getOrderState(order.status).isInitial && !isPaid;
  const lacksWallet = isLedger && ownAssets.get(order.fromCurrency)?.isOnSolana;
  if (isUnpaid && !isExpired && !lacksWallet && depositAmount(order)) return ['send', 'close'];
  if (isAfterCreation) return ['continue', 'close'];
  return isUnpaid ? ['close', 'support'] : ['support'];
}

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
  if (ownAssets.get(fromCurrency)?.isOnSolana) {
    const token = fromCurrency === Currency.UsdcSol ? usdcMint(network) : undefined;
    return { chain: 'solana', params: { target, amount: `${amount}`, token } };
  }
  const params = { target, amount, comment: null, stateInit: null, validUntil: expiryOf(order.expiresAt) };
  if (fromCurrency === Currency.Ton) return { chain: 'ton', params };
  if (!dollars?.wallet) return null;
  return {
    chain: 'ton',
    params: { ...params, asset: { type: 'jetton', master: dollars.master, wallet: dollars.wallet } },
  };
}
