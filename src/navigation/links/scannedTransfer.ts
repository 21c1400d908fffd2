import type { ResolvedUrl } from '@/core/links/resolvedUrl';
import { parseAmount } from '@/core/money/amounts';
import type { Network } from '@/core/network';
import { friendlyText } from '@/ton/address';
import type { Cell } from '@/ton/cell/Cell';
import type { SimpleTransferParams, TransferAsset } from '../params/transfer';

export interface EnteredTransfer {
  commentString: string;
  /** The field's text. */
  amount: string;
  /** Null means TON. */
  asset: TransferAsset | null;
  /** Belongs to the old recipient, and stays behind. */
  stateInit: Cell | null;
}

/** The send screen's parameters after a scan: the link's, and what was entered where it says nothing. */
export function scannedTransfer(
  link: ResolvedUrl<'transaction' | 'jetton-transaction'>,
  entered: EnteredTransfer,
  { isTestnet }: Network,
): SimpleTransferParams {
  const request = {
    target: friendlyText(link, isTestnet),
    amount: link.amount || parseAmount(entered.amount, 9),
    comment: link.comment || entered.commentString.trim(),
    validUntil: link.expiresAt,
  };
  if (link.type === 'transaction') {
    // An address alone leaves it open what to pay in.
    const asset = link.amount || link.stateInit ? null : entered.asset;
    return { ...request, stateInit: link.stateInit, asset, unknownDecimals: false };
  }
  return {
    ...request,
    stateInit: null,
    asset: { type: 'jetton', master: link.jettonMaster },
    // Only the link counts in the token's smallest units. What was typed is a number, and stays that number.
    unknownDecimals: !!link.amount,
    feeAmount: link.feeAmount,
    forwardAmount: link.forwardAmount,
  };
}
