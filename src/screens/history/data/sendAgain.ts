import { abs } from '@/core/money/amounts';
import { createSimpleLedgerOrder } from '@/navigation/orders/createLedgerOrder';
import type { SimpleTransferParams, SolanaSimpleTransferParams, TransferParams } from '@/navigation/params/transfer';
import type { TypedNavigation } from '@/navigation/typedNavigation';
import { isDepositAddress } from '@/sync/exchange/marks';
import { extraCurrencyFromTransaction, type TonTransaction } from '@/sync/history/formatTransactions';
import type { JettonTransfer } from '@/sync/history/transactionRecords';
import type { PendingTransaction } from '@/sync/transfers/pendingRecords';
import { Address } from '@/ton/address';
import { Cell } from '@/ton/cell/Cell';
import { isCall } from '@/ton/comment';
import { parseBody } from '@/ton/messageBody';
import type { ExtraCurrency } from '@/ton/tlb/currency';
import { parseForwardPayloadComment } from './spam';

// Every `target` is a friendly address in the form to pay in. Null: this transfer can't be sent again.

export type SendAgainParams =
  | ({ type: 'simple' } & SimpleTransferParams)
  | ({ type: 'transfer' } & TransferParams)
  | ({ type: 'solana' } & SolanaSimpleTransferParams);

interface JettonAddresses {
  master?: Address;
  /** The sender's. */
  wallet?: Address;
}

const simple = (target: string, comment: string | null | undefined, amount: bigint) =>
  ({ type: 'simple', target, comment: comment || null, amount, asset: null, stateInit: null, callback: null }) as const;

/** Base units times 10^9 are exact for any decimals; the send screen looks those up. */
const inBaseUnits = (amount: bigint) => ({ amount: amount * 10n ** 9n, unknownDecimals: true });

const ofTokens = (target: string, comment: string | null | undefined, amount: bigint, jetton: JettonAddresses) =>
  ({
    ...simple(target, comment, amount),
    ...inBaseUnits(amount),
    asset: { type: 'jetton', master: jetton.master, wallet: jetton.wallet },
  }) as const;

/** The REZA beside an extra currency only carried it. The send screen takes one currency. */
function ofCoins(target: string, comment: string | null, amount: bigint, extra?: ExtraCurrency | null) {
  const [first, ...others] = Object.entries(extra ?? {});
  const params = simple(target, comment, amount);
  if (!first) return params;
  const asset = { type: 'extraCurrency', id: Number(first[0]) } as const;
  return others.length > 0 ? null : { ...params, ...inBaseUnits(first[1]), asset };
}

export function pendingTxToTransferParams(record: PendingTransaction, testOnly: boolean): SendAgainParams | null {
  const { address, body, bounceable, messageTarget } = record;
  if (!address || body?.type === 'batch' || record.isIncomplete) return null;
  if (body?.type === 'token') {
    const target = body.target.toString({ testOnly, bounceable: body.bounceable });
    return ofTokens(target, body.comment, body.amount, body.jetton);
  }
  const amount = abs(record.amount);
  // The send screen's own comments come as a payload.
  const said = body?.type === 'payload' && !body.stateInit ? parseBody(body.cell) : body;
  if (body?.type !== 'payload' || said?.type !== 'payload') {
    const comment = said?.type === 'comment' ? said.comment : null;
    return ofCoins(address.toString({ testOnly, bounceable }), comment, amount, body?.extraCurrency);
  }
  // The record's flag is its recipient's. A contract in between, such as a jetton wallet, has to bounce what fails.
  const to = messageTarget ?? address;
  const target = to.toString({ testOnly, bounceable: to.equals(address) ? bounceable : true });
  const { cell: payload, stateInit = null, extraCurrency } = body;
  const message = { target, amount, amountAll: false, stateInit, payload, extraCurrency };
  return { type: 'transfer', text: null, order: { type: 'order', messages: [message] } };
}

/** For a sheet: only a plain transfer of REZA or of one extra currency is repeated. */
export function repeatTonTransaction(transaction: TonTransaction, target: string): SendAgainParams | null {
  const { parsed, outMessagesCount } = transaction.base;
  // Without a message the entry names neither recipient nor amount.
  if (parsed.kind === 'in' || outMessagesCount !== 1 || parsed.body?.type === 'payload') return null;
  return ofCoins(target, parsed.body?.comment ?? null, abs(parsed.amount), extraCurrencyFromTransaction(transaction));
}

/** For the preview, which also repeats a transfer of tokens that the wallet holds, whoever paid its gas. */
export function previewToTransferParams(transaction: TonTransaction, target: string): SendAgainParams | null {
  const { base, message, isBatch, isOutgoing, operation, item, coins, jettonMaster } = transaction;
  if (!jettonMaster) return repeatTonTransaction(transaction, target);
  // The send screen would leave the coins out.
  if (!isOutgoing || isBatch || coins || operation.op?.res !== 'tx.tokenTransfer' || operation.hasCall) return null;
  const wallet = message?.address ?? Address.parse(base.parsed.resolvedAddress);
  return ofTokens(target, operation.comment, item.amount, { master: Address.parse(jettonMaster.address), wallet });
}

/** Of an outgoing transfer. Null if the tokens came with a call: whoever gets them without it may keep them. */
export function jettonTransferToParams(
  { forward_payload, amount }: JettonTransfer,
  target: string,
  jetton: JettonAddresses,
): SendAgainParams | null {
  if (forward_payload && hasCall(forward_payload)) return null;
  return ofTokens(target, parseForwardPayloadComment(forward_payload), abs(amount), jetton);
}

function hasCall(payload: string): boolean {
  try {
    return isCall(Cell.fromBase64(payload));
  } catch {
    return true;
  }
}

/** Whether to offer it: an exchange's address is for a single deposit. */
export const mayRepeat = (params: SendAgainParams | null): params is SendAgainParams =>
  !!params && !(params.type !== 'transfer' && isDepositAddress(params.target ?? ''));

/** Opens the send screen, or the confirmation. */
export function sendAgain(navigation: TypedNavigation, params: SendAgainParams, ledger = false): void {
  if (params.type === 'simple') navigation.navigateSimpleTransfer(params, { ledger });
  else if (params.type === 'solana') navigation.navigateSolanaSimpleTransfer(params);
  else if (!ledger) navigation.navigateTransfer(params);
  // What a device has signed was one message, without extra currencies.
  else navigation.navigateLedgerSignTransfer({ order: createSimpleLedgerOrder(params.order.messages[0]!), text: null });
}
