import type { Network } from '@/core/network';
import { addressKey } from '../cache/addressKey';
import { isDepositAddress } from '../exchange/marks';
import type { TonTransaction } from './formatTransactions';
import type { FormatContext } from './prepareMessages';

export type PayeeContext = Network & Pick<FormatContext, 'jettons'>;

/** Whoever pays one loses the coins. Those of other owners are known by what they do. */
const isTokenContract = ({ counterparty, operation }: TonTransaction, context: PayeeContext): boolean =>
  !!context.jettons[addressKey(counterparty, context)] ||
  operation.op?.res === 'known.cashback' ||
  operation.op?.res === 'known.burn';

/**
 * Whether a row names somebody who can be paid again. That is no contract of tokens, nobody who got what a payment left over,
 * and no address that an exchange gave for a single deposit. Coins stand in the place of tokens that nobody knows yet.
 */
export const isPayee = (tx: TonTransaction, context: PayeeContext): boolean =>
  !tx.message?.isRest &&
  !isDepositAddress(tx.counterparty) &&
  !isTokenContract(tx, context) &&
  tx.item.kind === tx.operation.items[0]?.kind;
