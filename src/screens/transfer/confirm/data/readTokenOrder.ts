import type { Network } from '@/core/network';
import type { OrderMessage } from '@/navigation/params/transfer';
import { getLiquidStakingAddress } from '@/sync/parties/knownPools';
import { parseAddress } from '@/ton/address';
import { type JettonSpending, readJettonSpending } from '@/ton/contracts/jettonTransfer';
import { type LiquidWithdrawal, readLiquidWithdrawal } from '@/ton/contracts/liquidPool';
import { type NftTransfer, readNftTransfer } from '@/ton/contracts/nftTransfer';

export type TokenOrder = JettonSpending | LiquidWithdrawal | NftTransfer;

/**
 * What a message asks of the tokens of whoever sends it. Raises when that can't be read: only the coins that go along could
 * be shown.
 */
export function readTokenOrder(
  { target, payload }: Pick<OrderMessage, 'target' | 'payload'>,
  { isTestnet }: Network,
): TokenOrder | null {
  if (!payload) return null;
  // The pool takes its shares by itself: no jetton wallet is asked.
  const isPool = parseAddress(target)?.equals(getLiquidStakingAddress(isTestnet));
  return isPool ? readLiquidWithdrawal(payload) : (readJettonSpending(payload) ?? readNftTransfer(payload));
}
