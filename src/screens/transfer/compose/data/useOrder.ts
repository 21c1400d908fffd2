import type { ScreenAccount } from '@/core/appState/useScreenAccount';
import { buildLedgerOrder, buildOrder, type OrderDraft } from './buildOrder';
import { useEstimation } from './useEstimation';

/**
 * The order of a draft and its fee. A jetton order carries the fee as a margin, so it is worked out for the same order
 * with the default margin: neither waits for the other.
 */
export function useOrder(draft: OrderDraft, account: ScreenAccount, isGasless: boolean) {
  const priced = (account.isLedger && buildLedgerOrder(draft, null)) || messageToPrice(draft);
  const estimation = useEstimation(isGasless ? null : priced, draft.commentString, account);
  return { order: (account.isLedger ? buildLedgerOrder : buildOrder)(draft, estimation), estimation };
}

/** Before there is an order, the fee is for the comment alone. */
const messageToPrice = (draft: OrderDraft) =>
  buildOrder(draft, null)?.messages[0] ?? {
    target: draft.sender.toRawString(),
    amount: 0n,
    amountAll: false,
    payload: null,
    stateInit: draft.params.stateInit ?? null,
    extraCurrency: draft.asset?.type === 'extraCurrency' ? { [draft.asset.id]: 0n } : undefined,
  };
