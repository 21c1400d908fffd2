import type { LedgerTransfer } from '@/ledger/LedgerClient.types';
import type { LedgerOrder } from '@/navigation/params/transfer';
import type { SigningState } from '@/sync/transfers/signingState';
import type { Address } from '@/ton/address';
import { SendMode, transferTimeout } from './buildTransfer';

/** What the device is asked to sign, but for the bounce flag, which changes no fee. */
export const draftOf = (
  { amount, amountAll, stateInit, payload, validUntil }: LedgerOrder,
  to: Address,
  { seqno, now }: Pick<SigningState, 'seqno' | 'now'>,
): LedgerTransfer => ({
  to,
  amount,
  sendMode: amountAll ? SendMode.WholeBalance : SendMode.Usual,
  seqno,
  timeout: transferTimeout(now, validUntil),
  bounce: false,
  stateInit,
  payload,
});

interface Target {
  isActive: boolean;
  /** Whether the user last wrote its address in bounceable form. */
  lastForm: boolean | undefined;
  /** The flag in the order's text of it; on for a raw address. */
  bounceable: boolean;
}

/** An account without code would send back what is meant to stay, and a contract has to send back what it refuses. */
export function bounceFlag({ payload }: Pick<LedgerOrder, 'payload'>, { isActive, lastForm, bounceable }: Target) {
  if (!isActive) return false;
  return payload?.type === 'unsafe' || payload?.type === 'jetton-transfer' || (lastForm ?? bounceable);
}
