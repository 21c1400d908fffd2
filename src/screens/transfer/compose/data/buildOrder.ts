import { createLedgerJettonOrder, createSimpleLedgerOrder } from '@/navigation/orders/createLedgerOrder';
import { createJettonOrder, createSimpleOrder } from '@/navigation/orders/createOrder';
import type { LedgerOrder, Order, SimpleTransferParams } from '@/navigation/params/transfer';
import type { JettonViewModel } from '@/sync/jettons/useJetton';
import { type Address, parseAddress, parseFriendlyAddress } from '@/ton/address';
import { Cell } from '@/ton/cell/Cell';
import { readComment } from '@/ton/comment';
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
  /** The recipient takes no less. */
  isExact?: boolean;
  commentString: string;
  jettonPayload: JettonPayload | null;
  params: Pick<SimpleTransferParams, 'payload' | 'stateInit' | 'feeAmount' | 'forwardAmount' | 'app' | 'validUntil'>;
}

type Given = Pick<SimpleTransferParams, 'target' | 'payload' | 'stateInit' | 'feeAmount' | 'forwardAmount'>;

/** What the caller gave, without what was made for a recipient whom the user has changed since. */
export function paramsFor<Params extends Given>(recipient: string, params: Params): Params {
  const made = parseAddress(params.target ?? '');
  if (!made || parseAddress(recipient)?.equals(made)) return params;
  return { ...params, payload: null, stateInit: null, feeAmount: null, forwardAmount: null };
}

/** The comment that the recipient gets. A payload is sent in place of the text, which then can't serve as a memo. */
export const signedComment = ({ commentString, params: { payload } }: OrderDraft): string =>
  payload ? (readComment(payload) ?? '') : commentString;

/** Blanks tell the recipient as little as nothing. */
export const lacksMemo = (draft: OrderDraft): boolean => !!draft.requireMemo && signedComment(draft).trim() === '';

/** Null while something is missing, and for what no cell can hold. `estimation` is the fee in nanotons, if known. */
export const buildOrder = (draft: OrderDraft, estimation: bigint | null): Order | null =>
  build(orderOf, draft, estimation);

/** The same for a hardware wallet. Null also for what it can't send. */
export const buildLedgerOrder = (draft: OrderDraft, estimation: bigint | null): LedgerOrder | null =>
  isBeyondLedger(draft) ? null : build(ledgerOrderOf, draft, estimation);

/** A device signs no extra currency, and its order can't claim the share of a mintless jetton. */
export const isBeyondLedger = ({ asset, jettonPayload }: OrderDraft): boolean =>
  asset?.type === 'extraCurrency' || (asset?.type === 'jetton' && needsClaim(jettonPayload));

const needsClaim = (payload: JettonPayload | null) => !!(payload?.customPayload || payload?.stateInit);

function build<Built>(
  make: (draft: OrderDraft, asset: SentAsset, amount: bigint, margin: bigint) => Built,
  draft: OrderDraft,
  estimation: bigint | null,
): Built | null {
  const { asset, validAmount } = draft;
  if (!asset || asset.balance === undefined || validAmount === null) return null;
  if (!parseFriendlyAddress(draft.target) || lacksMemo(draft)) return null;
  try {
    return make(draft, asset, validAmount, estimation ?? DEFAULT_MARGIN);
  } catch {
    return null;
  }
}

function orderOf(draft: OrderDraft, asset: SentAsset, amount: bigint, margin: bigint): Order {
  const { validUntil } = draft.params;
  if (asset.type === 'jetton') {
    const claim = {
      customPayload: cellOf(draft.jettonPayload?.customPayload),
      stateInit: cellOf(draft.jettonPayload?.stateInit),
    };
    const tokens = tokensOf(draft, asset.jetton, amount, margin);
    return createJettonOrder({ ...tokens, ...claim, validUntil }, draft.testOnly);
  }
  const extra = asset.type === 'extraCurrency' && {
    amount: 0n,
    amountAll: false,
    extraCurrency: { [asset.id]: amount },
  };
  return createSimpleOrder({ ...coinsOf(draft, asset, amount), ...extra, validUntil });
}

const ledgerOrderOf = (draft: OrderDraft, asset: SentAsset, amount: bigint, margin: bigint): LedgerOrder => ({
  ...(asset.type === 'jetton'
    ? createLedgerJettonOrder(tokensOf(draft, asset.jetton, amount, margin), draft.testOnly)
    : createSimpleLedgerOrder(coinsOf(draft, asset, amount))),
  validUntil: draft.params.validUntil,
});

function coinsOf(draft: OrderDraft, asset: SentAsset, amount: bigint) {
  const { target, domain, commentString: text, isExact } = draft;
  const { payload, stateInit = null, app } = draft.params;
  // With the whole balance goes its fee, and then a bill would get too little.
  const amountAll = amount === asset.balance && !isExact;
  return { target, domain, text, payload, stateInit, app, amount: amountAll ? 0n : amount, amountAll };
}

function tokensOf(draft: OrderDraft, { wallet, master }: JettonViewModel, amount: bigint, margin: bigint) {
  const { target, domain, commentString: text, sender: responseTarget } = draft;
  const { payload, feeAmount, forwardAmount } = draft.params;
  const gas = needsClaim(draft.jettonPayload) ? 2n * JETTON_GAS : JETTON_GAS;
  // Links may leave either at 0. Without a nanoton to carry it, a comment never reaches the recipient.
  const coins = { tonAmount: forwardAmount || 1n, txAmount: feeAmount || gas + margin + (forwardAmount ?? 0n) };
  return { target, domain, text, payload, wallet, tokenMaster: master, responseTarget, amount, ...coins };
}

const cellOf = (base64: string | null | undefined) => (base64 ? Cell.fromBase64(base64) : null);
