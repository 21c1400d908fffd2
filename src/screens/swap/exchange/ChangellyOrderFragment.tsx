import { useAtomValue } from 'jotai';
import { useEffect, useEffectEvent, useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useScreenAccount } from '@/core/appState/useScreenAccount';
import { createBackoffFailable } from '@/core/calls/backoff';
import { useLeavingSignal } from '@/core/lifecycle/useLeavingSignal';
import { rootStore } from '@/core/stores/rootStore';
import { type TextKey, t } from '@/i18n/t';
import { closeWhenOnTop } from '@/navigation/closeWhenOnTop';
import { fragment, useParams } from '@/navigation/fragment';
import { currentOwner } from '@/navigation/links/linkContext';
import { useSupport } from '@/navigation/support/useSupport';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { expectDeposit, isPaidAtom, markIfDeposited } from '@/sync/exchange/marks';
import type { ChangellyTransaction } from '@/sync/exchange/orderRecords';
import { useSpecialJetton } from '@/sync/jettons/specialJetton';
import { SigningRefused } from '@/sync/transfers/createOpenTransfers';
import { isRefusal, isUnanswered } from '@/ton/client/http';
import { RoundButton } from '@/ui/components/RoundButton';
import { SheetHeader } from '@/ui/components/SheetHeader';
import { TapShield } from '@/ui/components/TapShield';
import { useAction } from '@/ui/components/useAction';
import { secondsLeft, useHasRunOut } from '@/ui/components/useCountdown';
import { useOutOfReach } from '@/ui/components/useOutOfReach';
import { LoadingNote } from '@/ui/feedback/WaitNote';
import { OrderCloseModal } from './components/OrderCloseModal';
import { OrderDetails } from './components/OrderDetails';
import { fetchChangellyTransactionDetails } from './data/client';
import {
  awaitsDeposit,
  buttonsOf,
  depositFormOf,
  mayBePaid,
  type OrderButton,
  paysOutTo,
  termsOf,
} from './data/deposit';
import { findDeposit } from './data/findDeposit';
import { payableUntil, useFollowedOrder, useOwner } from './data/orders';
import { useFailureToast, useResolveChangellyTransaction } from './data/useOrderActions';
import { getOrderState } from './data/vocabulary';

/** One order as it is now, and what can be done with it. */
export const ChangellyOrderFragment = fragment(ChangellyOrderRoute);

function ChangellyOrderRoute() {
  const { changellyTransaction, isAfterCreation = false } = useParams<'ChangellyOrder'>();
  const order = useFollowedOrder(changellyTransaction);
  // A link gives the route on top another order, and the exchange may change what one asks for. A press that was meant for
  // the first must neither close nor pay the other.
  return <OrderScreen key={termsOf(order)} order={order} isAfterCreation={isAfterCreation} />;
}

const NOTHING = 0n;

/** An answer that can't be read is no silence. */
const twice = createBackoffFailable({
  maxFailureCount: 2,
  maxDelay: 1000,
  failTrigger: (error) => isRefusal(error) || isUnanswered(error),
});

const titles: Record<OrderButton, TextKey> = {
  send: 'common.send',
  continue: 'order.continue',
  close: 'order.closeOrder',
  support: 'order.contactSupport',
};

function OrderScreen({ order, isAfterCreation }: { order: ChangellyTransaction; isAfterCreation: boolean }) {
  const { bottom } = useSafeAreaInsets();
  const navigation = useTypedNavigation();
  const leaving = useLeavingSignal();
  const { onSupport } = useSupport();
  const account = useScreenAccount();
  const isLedger = account?.isLedger ?? false;
  const owner = useOwner();
  const dollars = useSpecialJetton(account?.address);
  const showFailure = useFailureToast();
  const resolve = useResolveChangellyTransaction();
  const [isBusy, run] = useAction();
  const [isAsking, setAsking] = useState(false);
  const outOfReach = useOutOfReach(isAsking);

  const [paidAtom] = useState(() => isPaidAtom(order, owner));
  const isPaid = useAtomValue(paidAtom);
  const isExpired = useHasRunOut(payableUntil(order.expiresAt));
  const isOwn = paysOutTo(order, owner);
  const situation = { isOwn, isPaid, isExpired, isLedger, isAfterCreation };
  const buttons = buttonsOf(order, situation);
  // The sheet doesn't come back by itself if the order can be closed again.
  if (isAsking && !buttons.includes('close')) setAsking(false);
  const expect = useEffectEvent(() => isOwn && expectDeposit(order, owner));
  useEffect(() => void expect(), []);

  /** It may have been paid, changed or closed elsewhere since it was read, and what a closed order gets is lost. */
  const review = async (reading: Promise<ChangellyTransaction>) => {
    const [latest] = await Promise.all([reading, findDeposit(order, owner)]);
    const isPaid = rootStore().get(paidAtom);
    const isExpired = secondsLeft(payableUntil(latest.expiresAt)) === 0;
    const now = { ...situation, isOwn: paysOutTo(latest, owner), isPaid, isExpired };
    return { latest, isPaid, isPayable: mayBePaid(latest, order, now), buttons: buttonsOf(latest, now) };
  };
  const read = () => fetchChangellyTransactionDetails({ transactionId: order.id });

  const send = async () => {
    const reviewed = await review(read()).catch(showFailure);
    // A link may have switched the wallet meanwhile.
    const isInUse = !!account && currentOwner(isLedger)?.equals(account.address);
    if (!reviewed || !isInUse || leaving().aborted || !navigation.base.isFocused()) return;
    const { latest, isPayable } = reviewed;
    if (!isPayable) return navigation.base.setParams({ changellyTransaction: latest });

    const form = depositFormOf(latest, owner, dollars);
    if (!form) {
      const hasNone = dollars?.balance === NOTHING;
      return showFailure(t(hasNone ? 'transfer.error.notEnoughJettons' : 'errors.unknown', { symbol: 'USDT' }));
    }
    const callback = (ok: boolean) => ok && markIfDeposited(order, owner);
    // Once the order has changed, only a new "Send" pays it: at the next press here the exchange may be silent.
    let hasChanged = false;
    const refusal = () => {
      hasChanged = true;
      return new SigningRefused('changed');
    };
    // An exchange that is silent now has named these terms when "Send" was pressed. What an order gets that it no longer knows
    // is lost.
    const termsNow = () =>
      twice('changelly', read).catch((error) => {
        if (isRefusal(error)) throw refusal();
        return latest;
      });
    // The user may have taken long, and another phone with the same phrase may be paying it at this very time.
    const isDue = async () => {
      if (hasChanged) throw refusal();
      const now = await review(termsNow());
      if (now.isPayable) return true;
      if (!leaving().aborted) navigation.base.setParams({ changellyTransaction: now.latest });
      const { isPending, isSuccess } = getOrderState(now.latest.status);
      if (now.isPaid || isPending || isSuccess) return false;
      throw refusal();
    };
    const payment = { callback, isDue };
    if (form.chain === 'ton') navigation.navigateSimpleTransfer({ ...form.params, ...payment }, { ledger: isLedger });
    else navigation.navigateSolanaSimpleTransfer({ ...form.params, ...payment });
  };
  const close = async (withdrawn: AbortSignal) => {
    const reviewed = await review(read()).catch(showFailure);
    // Whoever has thought better of it may be paying the order by now.
    if (!reviewed || withdrawn.aborted) return;
    if (!reviewed.buttons.includes('close')) {
      setAsking(false);
      navigation.base.setParams({ changellyTransaction: reviewed.latest });
      return;
    }
    const isClosed = await resolve({ transactionId: order.id, toCurrency: order.toCurrency });
    if (isClosed && !leaving().aborted) closeWhenOnTop(navigation.base, navigation.popToTop);
  };
  const presses: Record<OrderButton, () => void> = {
    send: () => run(send),
    continue: isLedger ? navigation.navigateLedgerApp : navigation.navigateAndReplaceHome,
    close: () => isBusy || setAsking(true),
    support: onSupport,
  };

  return (
    <>
      <View style={styles.fill} {...outOfReach}>
        <SheetHeader onClosePressed={navigation.goBack} />
        <ScrollView contentContainerStyle={styles.content}>
          <OrderDetails order={order} isPayable={awaitsDeposit(order, situation)} isPaid={isPaid} />
        </ScrollView>
        <View style={[styles.buttons, { paddingBottom: bottom + 16 }]}>
          {isBusy && !isAsking ? <LoadingNote /> : null}
          {buttons.map((button, index) => (
            <RoundButton
              key={button}
              title={t(titles[button])}
              display={index > 0 || button === 'support' ? 'secondary' : 'default'}
              onPress={presses[button]}
              loading={isBusy && button === 'send'}
            />
          ))}
        </View>
      </View>
      {isAsking ? (
        <OrderCloseModal
          onClose={(withdrawn) => run(() => close(withdrawn))}
          isClosing={isBusy}
          onSupport={onSupport}
          onDismiss={() => setAsking(false)}
        />
      ) : null}
      <TapShield key={buttons.join()} ms={500} />
    </>
  );
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
  content: { paddingHorizontal: 16, paddingBottom: 16 },
  buttons: { gap: 8, paddingHorizontal: 16, paddingTop: 8 },
});
