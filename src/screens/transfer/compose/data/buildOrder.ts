import type { Order, SimpleTransferParams } from '@/navigation/params/transfer';
import { type Address, parseFriendlyAddress } from '@/ton/address';
import { Cell } from '@/ton/cell/Cell';
import { readComment } from '@/ton/comment';
import { createJettonOrder, createSimpleOrder } from '../../data/createOrder';
import type { JettonPayload } from '../../data/jettonPayload';
import type { SentAsset } from './sentAsset';

/** Nanotons for the work of two jetton wallets; twice as many when the share has to be claimed first. */
const JETTON_GAS = 50_000_000n;
/** In place of a fee that isn't estimated. */
const DEFAULT_MARGIN = 100_000_000n;

/** What the send screen holds. */
export interface OrderDraft {
  sender: Address;
  testOnly: boolean;
  target: string;
  domain?: string;
  /** The recipient loses a payment that has no comment. */
  requireMemo?: boolean;
  asset: SentAsset | null;
  /** In the asset's smallest units. */
  validAmount: bigint | null;
  commentString: string;
  jettonPayload: JettonPayload | null;
  params: Pick<SimpleTransferParams, 'payload' | 'stateInit' | 'feeAmount' | 'forwardAmount' | 'app' | 'validUntil'>;
}

/** The comment that the recipient gets. A payload is sent in place of the text, which then can't serve as a memo. */
export const signedComment = ({ commentString, params: { payload } }: OrderDraft): string =>
  payload ? (readComment(payload) ?? '') : commentString;

/** Null while something is missing, and for what no cell can hold. `estimation` is the fee in nanotons, if known. */
export function buildOrder(draft: OrderDraft, estimation: bigint | null): Order | null {
  const { asset, validAmount } = draft;
  if (!asset || asset.balance === undefined || validAmount === null) return null;
  if (!parseFriendlyAddress(draft.target) || (draft.requireMemo && signedComment(draft) === '')) return null;
  try {
    return orderOf(draft, asset, validAmount, estimation ?? DEFAULT_MARGIN);
  } catch {
    return null;
  }
}

function orderOf(draft: OrderDraft, asset: SentAsset, amount: bigint, margin: bigint): Order {
  const { target, domain, commentString: text, jettonPayload } = draft;
  const { payload, stateInit = null, feeAmount, forwardAmount, app, validUntil } = draft.params;
  const common = { target, domain, text, payload, validUntil };

  if (asset.type === 'jetton') {
    const customPayload = cellOf(jettonPayload?.customPayload);
    const walletInit = cellOf(jettonPayload?.stateInit);
    const gas = customPayload || walletInit ? 2n * JETTON_GAS : JETTON_GAS;
    return createJettonOrder(
      {
        ...common,
        wallet: asset.jetton.wallet,
        responseTarget: draft.sender,
        amount,
        tonAmount: forwardAmount ?? 1n,
        txAmount: feeAmount ?? gas + margin,
        customPayload,
        stateInit: walletInit,
      },
      draft.testOnly,
    );
  }
  if (asset.type === 'extraCurrency') {
    const extraCurrency = { [asset.id]: amount };
    return createSimpleOrder({ ...common, stateInit, app, amount: 0n, amountAll: false, extraCurrency });
  }
  const amountAll = amount === asset.balance;
  return createSimpleOrder({ ...common, stateInit, app, amount: amountAll ? 0n : amount, amountAll });
}

const cellOf = (base64: string | null | undefined) => (base64 ? Cell.fromBase64(base64) : null);
