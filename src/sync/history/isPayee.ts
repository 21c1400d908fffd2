import type { Network } from '@/core/network';
import { Cell } from '@/ton/cell/Cell';
import { readJettonSpending } from '@/ton/contracts/jettonTransfer';
import { readNftTransfer } from '@/ton/contracts/nftTransfer';
import { addressKey } from '../cache/addressKey';
import { isDepositAddress } from '../exchange/marks';
import type { TonTransaction } from './formatTransactions';
import type { FormatContext } from './prepareMessages';
import type { StoredMessage } from './transactionRecords';

export type PayeeContext = Network & Pick<FormatContext, 'jettons'>;

/** Only the contract that holds them, or an NFT itself, gets such an order. */
function asksForTokens({ body }: StoredMessage): boolean {
  try {
    const order = Cell.fromBase64(body);
    return !!(readJettonSpending(order) ?? readNftTransfer(order));
  } catch {
    return false;
  }
}

/** Whoever pays one loses the coins. Those that no list names are known by what they do, or were asked to do. */
function isTokenContract({ counterparty, operation, base }: TonTransaction, context: PayeeContext): boolean {
  const key = addressKey(counterparty, context);
  const isAsked = (message: StoredMessage) =>
    message.info.type === 'internal' && addressKey(message.info.dest, context) === key && asksForTokens(message);
  return !!context.jettons[key] || operation.op?.res === 'known.cashback' || base.outMessages.some(isAsked);
}

/**
 * Whether a row names somebody who can be paid again. That is no contract of tokens, nobody who got what a payment left over or
 * sent one back, and no address that an exchange gave for a single deposit. Coins stand in the place of tokens that nobody
 * knows yet.
 */
export const isPayee = (tx: TonTransaction, context: PayeeContext): boolean =>
  !tx.message?.isRest &&
  !tx.base.parsed.bounced &&
  !isDepositAddress(tx.counterparty) &&
  !isTokenContract(tx, context) &&
  tx.item.kind === tx.operation.items[0]?.kind;
