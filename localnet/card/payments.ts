import type { World } from '../world';
import { isoTime } from './answers';
import { type Answer, addEvent, nextId, type Payment, tell, type User } from './users';

const ONE_TIME_CODE = '482913';

export interface PaymentOrder extends Pick<Payment, 'amount' | 'currency' | 'merchant'> {
  type?: Payment['type'];
  /** 120 if absent; null for a request without an expiry. */
  seconds?: number | null;
}

const hasRunOut = (world: World, { until }: Payment) => until !== null && until <= world.now();

/** Holds a payment of the user's first card. It takes the place of the request before. */
export function raisePayment(world: World, user: User, order: PaymentOrder): Payment {
  const { type = 'confirmation_request', seconds = 120, amount, currency, merchant } = order;
  const account = user.accounts.find(({ cards }) => cards.length > 0);
  const payment: Payment = {
    id: nextId(world, 'payment'),
    type,
    amount,
    currency,
    merchant,
    accountId: account?.id ?? 'none',
    cardId: account?.cards[0]?.id ?? 'none',
    until: seconds === null ? null : world.now() + seconds,
    status: 'PENDING',
  };
  user.payments.unshift(payment);
  tell(user, 'inapp_otp');
  return payment;
}

/** The current request as the app gets it, if there is one. */
export function paymentRecord(world: World, { payments: [payment] }: User) {
  if (!payment || hasRunOut(world, payment)) return undefined;
  const { id, type, amount, currency, merchant, accountId, cardId, until, status } = payment;
  return {
    txnId: id,
    type,
    accountId,
    cardId,
    status,
    ...(until !== null && { expiresAt: isoTime(until) }),
    ...(merchant && { merchant: { dirtyName: `${merchant.toUpperCase()} 0417`, cleanName: merchant, logo: null } }),
    ...(type !== 'activation_code' && { amount, currency }),
    ...(type !== 'confirmation_request' && { code: ONE_TIME_CODE }),
  };
}

/** Gives the code of a refusal, or nothing. A confirmed payment is listed; it is never settled, so no money moves. */
export function answerPayment(world: World, user: User, { id, status }: Answer): string | undefined {
  const payment = user.payments.find((one) => one.id === id);
  if (payment?.status === 'CONFIRMED') return 'already_confirmed';
  if (payment?.status === 'REJECTED') return 'already_rejected';
  if (!payment || payment !== user.payments[0] || hasRunOut(world, payment)) return 'expired';
  if (payment.type !== 'confirmation_request') return 'not_confirmation_type';
  payment.status = status;
  const { accountId, cardId, amount, currency, merchant } = payment;
  const category = status === 'CONFIRMED' ? 'PURCHASE' : 'PURCHASE_FAILED';
  addEvent(world, user, { accountId, cardId, category, amount, currency, merchant, merchantCategory: 'general' });
  tell(user, 'inapp_otp_confirmation');
}
