import { Address, parseFriendlyAddress } from '@/ton/address';
import type { Cell } from '@/ton/cell/Cell';
import { commentBody } from '@/ton/comment';
import { type JettonTransfer, jettonTransferBody } from '@/ton/contracts/jettonTransfer';
import type { Order, OrderMessage } from '../params/transfer';

export type OrderInput = OrderMessage & Pick<Order, 'domain' | 'isTestOnly' | 'app' | 'validUntil'>;

/** A `payload` takes the place of the `text`. */
export interface BodyInput {
  text?: string | null;
  payload?: Cell | null;
}

export interface JettonOrderInput extends BodyInput, Pick<Order, 'domain' | 'validUntil' | 'tokenMaster'> {
  /** The sender's jetton wallet. */
  wallet: Address;
  /** The recipient's own wallet. */
  target: string;
  /** Gets the TON that is left over. */
  responseTarget: Address;
  /** In the jetton's smallest units. */
  amount: bigint;
  /** Nanotons that go on to the recipient. */
  tonAmount: bigint;
  /** Nanotons that the jetton wallet gets for its work. */
  txAmount: bigint;
  customPayload?: Cell | null;
  /** For a jetton wallet that may not exist yet. */
  stateInit?: Cell | null;
}

const bodyOf = ({ text, payload }: BodyInput): Cell | null => payload ?? (text ? commentBody(text) : null);

/** What an order of one message is made of. */
export function createOrder(input: OrderInput): Omit<Order, 'type'> {
  const { target, amount, amountAll, payload, stateInit, extraCurrency, domain, isTestOnly, app, validUntil } = input;
  return {
    messages: [{ target, amount, amountAll, payload, stateInit, ...(extraCurrency && { extraCurrency }) }],
    ...(domain !== undefined && { domain }),
    ...(isTestOnly && { isTestOnly }),
    ...(app && { app }),
    ...(validUntil !== undefined && { validUntil }),
  };
}

export const createSimpleOrder = (input: Omit<OrderInput, 'payload'> & BodyInput): Order => ({
  type: 'order',
  ...createOrder({ ...input, payload: bodyOf(input) }),
});

/** Throws when `target` is no address. */
export const jettonTransferOf = (input: JettonOrderInput): JettonTransfer => ({
  queryId: 0n,
  amount: input.amount,
  destination: Address.parse(input.target),
  responseDestination: input.responseTarget,
  customPayload: input.customPayload ?? null,
  forwardTonAmount: input.tonAmount,
  forwardPayload: bodyOf(input),
});

/** Throws when `target` is no address. */
export const createJettonOrder = (input: JettonOrderInput, testOnly: boolean): Order => ({
  ...createSimpleOrder({
    target: input.wallet.toString({ testOnly }),
    amount: input.txAmount,
    amountAll: false,
    payload: jettonTransferBody(jettonTransferOf(input)),
    stateInit: input.stateInit ?? null,
    domain: input.domain,
    isTestOnly: parseFriendlyAddress(input.target)?.isTestOnly,
    validUntil: input.validUntil,
  }),
  tokenMaster: input.tokenMaster,
});
