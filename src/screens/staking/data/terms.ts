import type { PoolTerms } from '@/ton/contracts/nominatorPool';

/** Stands for a fee with its receipt where a pool names no terms. */
const USUAL_FEES = 200_000_000n;

type Terms = PoolTerms | null | undefined;

/** What a deposit carries besides the stake. */
export const depositValue = (terms: Terms): bigint => (terms ? terms.depositFee + terms.receiptPrice : USUAL_FEES);

/** What a request to withdraw or to collect carries. */
export const withdrawValue = (terms: Terms): bigint => (terms ? terms.withdrawFee + terms.receiptPrice : USUAL_FEES);

/** What a top-up of at least the pool's minimum comes to, with its fees. The amount itself while the terms aren't known. */
export const topUpFor = (amount: bigint | undefined = 0n, terms: Terms): bigint =>
  terms ? (amount > terms.minStake ? amount : terms.minStake) + depositValue(terms) : amount;

/** With its fees. 0 while the terms aren't known. */
export const minimumTopUp = (terms: Terms): bigint => topUpFor(0n, terms);
