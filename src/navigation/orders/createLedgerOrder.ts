/*
 * Builds orders for a Ledger, whose payload stays a described structure instead of one finished
 * message body. A simple transfer tells a comment from a raw cell, and a jetton transfer takes its
 * converted fields from `jettonTransferOf`.
 */
import type { LedgerOrderPayload } from '@/ledger/payload';
import { parseFriendlyAddress } from '@/ton/address';
import type { LedgerOrder } from '../params/transfer';
import { type BodyInput, type JettonOrderInput, jettonTransferOf } from './createOrder';

/**
 * A payload wins over a text, as in `bodyOf`. An empty text counts as none and gives null.
 */
function payloadOf({ text, payload }: BodyInput): LedgerOrderPayload | null {
  if (payload) return { type: 'unsafe', message: payload };
  return text ? { type: 'comment', text } : null;
}

export function createSimpleLedgerOrder(input: Omit<LedgerOrder, 'type' | 'payload'> & BodyInput): LedgerOrder {
  const { target, domain, amount, amountAll, stateInit, app } = input;
  return { type: 'ledger', target, domain, amount, amountAll, payload: payloadOf(input), stateInit, app };
}

/** Throws when `target` is no address. */
export function createLedgerJettonOrder(
  input: Omit<JettonOrderInput, 'customPayload' | 'stateInit'>,
  testOnly: boolean,
): LedgerOrder {
  // Throws here if `target` can't be parsed. The order itself goes to the sender's jetton wallet
  // with `txAmount`; the recipient is only the `destination` inside the payload.
  const { amount, destination, forwardPayload } = jettonTransferOf(input);
  return {
    type: 'ledger',
    target: input.wallet.toString({ testOnly }),
    domain: input.domain,
    isTestOnly: parseFriendlyAddress(input.target)?.isTestOnly,
    amount: input.txAmount,
    amountAll: false,
    payload: {
      type: 'jetton-transfer',
      queryId: null,
      amount,
      destination,
      responseDestination: input.responseTarget,
      customPayload: null,
      forwardAmount: input.tonAmount,
      forwardPayload,
      knownJetton: null,
    },
    stateInit: null,
    tokenMaster: input.tokenMaster,
  };
}
