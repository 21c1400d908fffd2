/*
 * Turns the payload of a Ledger order into the body under which the pending transaction is
 * recorded.
 */
import type { LedgerOrderPayload } from '@/ledger/payload';
import type { PendingJetton, PendingTransactionBody } from '@/sync/transfers/pendingRecords';
import { parseBody } from '@/ton/messageBody';

type Tokens = Extract<LedgerOrderPayload, { type: 'jetton-transfer' }>;

/** A jetton transfer comes with its jetton, the flag of its recipient's address, and the nanotons that others get. */
type KnownPayload =
  | Exclude<LedgerOrderPayload, Tokens>
  | (Pick<Tokens, 'type' | 'amount' | 'destination' | 'forwardPayload'> & {
      jetton: PendingJetton;
      bounceable?: boolean;
      /**
       * Kept apart from `amount`, which counts units of the jetton.
       */
      coins: bigint;
    });

/**
 * Gives null for an order without a payload and for kinds other than a comment or a jetton
 * transfer.
 */
export function ledgerOrderToPendingTransactionBody(payload: KnownPayload | null): PendingTransactionBody | null {
  if (payload?.type === 'comment') return { type: 'comment', comment: payload.text };
  if (payload?.type !== 'jetton-transfer') return null;
  const { amount, jetton, destination, bounceable, coins, forwardPayload } = payload;
  const forwarded = forwardPayload && parseBody(forwardPayload);
  // The forwarded payload may be absent or hold something other than text; the record then has a
  // null comment.
  const comment = forwarded?.type === 'comment' ? forwarded.comment : null;
  return { type: 'token', amount, coins, jetton, target: destination, bounceable, comment };
}
