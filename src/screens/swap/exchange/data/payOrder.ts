import { createBackoffFailable } from '@/core/calls/backoff';
import { UnreadableAnswerError } from '@/core/service/schemas';
import { rootStore } from '@/core/stores/rootStore';
import { t } from '@/i18n/t';
import type { IsDue } from '@/navigation/params/transfer';
import { chainNow } from '@/sync/blocks/chainClock';
import { isPaidAtom, markIfDeposited, type Owner } from '@/sync/exchange/marks';
import type { ChangellyTransaction } from '@/sync/exchange/orderRecords';
import type { SpecialJetton } from '@/sync/jettons/specialJetton';
import { SigningRefused } from '@/sync/transfers/createOpenTransfers';
import { isRefusal, isUnanswered } from '@/ton/client/http';
import { fetchChangellyTransactionDetails } from './client';
import { buttonsOf, type DepositForm, depositFormOf, mayBePaid, paysOutTo, type Situation } from './deposit';
import { findDeposit } from './findDeposit';
import { payableUntil } from './orders';
import { getOrderState } from './vocabulary';

const NOTHING = 0n;

const twice = createBackoffFailable({
  maxFailureCount: 2,
  maxDelay: 1000,
  failTrigger: (error) => isRefusal(error) || isUnanswered(error),
});

/** The payment of an order that the send screen asks about. */
interface Deposit {
  callback(ok: boolean): void;
  isDue: IsDue;
}

/** What the payment of an order needs of the page that shows it. */
export interface OrderPage {
  /** As the user has read it. */
  order: ChangellyTransaction;
  /** As the page has it by now: it goes on following the order under the form. */
  newest(): ChangellyTransaction;
  owner: Owner;
  situation: Pick<Situation, 'isLedger' | 'isAfterCreation'>;
  dollars: SpecialJetton | null;
  /** Whether the user is still there, with the same wallet. */
  isInUse(): boolean;
  /** The order has changed. Nothing happens once the page has gone. */
  show(latest: ChangellyTransaction): void;
  showFailure(error: unknown): void;
  openForm(form: DepositForm, deposit: Deposit): void;
}

/** Decides whether an order may still be paid: when "Send" is pressed, and once more before the deposit is posted. */
export function createOrderPayment(page: OrderPage) {
  const { order, owner, situation, dollars } = page;
  const read = () => fetchChangellyTransactionDetails({ transactionId: order.id });

  /** It may have been paid, changed or closed elsewhere since it was read, and what a closed order gets is lost. */
  async function review(reading = read()) {
    const [latest] = await Promise.all([reading, findDeposit(order, owner)]);
    const isPaid = rootStore().get(isPaidAtom(order, owner));
    const isExpired = payableUntil(latest.expiresAt) * 1000 - chainNow() < 1000;
    const now = { ...situation, isOwn: paysOutTo(latest, owner), isPaid, isExpired };
    return { latest, isPaid, isPayable: mayBePaid(latest, order, now), buttons: buttonsOf(latest, now) };
  }

  function depositOn(): Deposit {
    // Once the order has changed, only a new "Send" pays it: at the next press here the exchange may be silent.
    let hasChanged = false;
    const refusal = () => {
      hasChanged = true;
      return new SigningRefused('changed');
    };
    // An exchange that is silent now has said when "Send" was pressed that it waits. What an order gets that it no longer knows is
    // lost, and an answer that can't be read may say that.
    const termsNow = () =>
      twice('changelly', read).catch((error) => {
        if (isRefusal(error) || error instanceof UnreadableAnswerError) throw refusal();
        return page.newest();
      });
    return {
      callback: (ok) => ok && markIfDeposited(order, owner),
      // The user may have taken long, and another phone with the same phrase may be paying it at this very time.
      async isDue() {
        if (hasChanged) throw refusal();
        const now = await review(termsNow());
        if (now.isPayable) return true;
        page.show(now.latest);
        const { isPending, isSuccess } = getOrderState(now.latest.status);
        if (now.isPaid || isPending || isSuccess) return false;
        throw refusal();
      },
    };
  }

  return {
    review,

    /** Opens the form that pays the order, or shows why that can't be. */
    async send(): Promise<void> {
      const reviewed = await review().catch(page.showFailure);
      if (!reviewed || !page.isInUse()) return;
      const { latest, isPayable } = reviewed;
      if (!isPayable) return page.show(latest);

      const form = depositFormOf(latest, owner, dollars);
      if (form) return page.openForm(form, depositOn());
      const hasNone = dollars?.balance === NOTHING;
      page.showFailure(t(hasNone ? 'transfer.error.notEnoughJettons' : 'errors.unknown', { symbol: 'USDT' }));
    },
  };
}
