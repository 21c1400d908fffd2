/*
 * Shows one exchange order, follows its changes and offers the actions that fit its state. The
 * route part follows the order and remounts the screen whenever the order's terms change. The
 * screen joins the order with the wallet, the paid mark and the deadline into one `situation`, and
 * the buttons are derived from it. Paying and closing both use the object made by
 * `createOrderPayment` and share one busy flag. A newer record found on the way goes back into the
 * route parameters, and from there to the follower.
 */
import { useAtomValue } from 'jotai';
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useScreenAccount } from '@/core/appState/useScreenAccount';
import { useLeavingSignal } from '@/core/lifecycle/useLeavingSignal';
import { type TextKey, t } from '@/i18n/t';
import { closeWhenOnTop } from '@/navigation/closeWhenOnTop';
import { fragment, useParams } from '@/navigation/fragment';
import { currentOwner } from '@/navigation/links/linkContext';
import { useSupport } from '@/navigation/support/useSupport';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { expectDeposit, isPaidAtom } from '@/sync/exchange/marks';
import type { ChangellyTransaction } from '@/sync/exchange/orderRecords';
import { useSpecialJetton } from '@/sync/jettons/specialJetton';
import { RoundButton } from '@/ui/components/RoundButton';
import { SheetHeader } from '@/ui/components/SheetHeader';
import { TapShield } from '@/ui/components/TapShield';
import { useAction } from '@/ui/components/useAction';
import { useHasRunOut } from '@/ui/components/useCountdown';
import { useOutOfReach } from '@/ui/components/useOutOfReach';
import { LoadingNote } from '@/ui/feedback/WaitNote';
import { OrderCloseModal } from './components/OrderCloseModal';
import { OrderDetails } from './components/OrderDetails';
import { awaitsDeposit, buttonsOf, type OrderButton, paysOutTo, termsOf } from './data/deposit';
import { payableUntil, useFollowedOrder, useOwner } from './data/orders';
import { createOrderPayment } from './data/payOrder';
import { useFailureToast, useResolveChangellyTransaction } from './data/useOrderActions';

/** One order as it is now, and what can be done with it. */
export const ChangellyOrderFragment = fragment(ChangellyOrderRoute);

function ChangellyOrderRoute() {
  const { changellyTransaction, isAfterCreation = false } = useParams<'ChangellyOrder'>();
  const order = useFollowedOrder(changellyTransaction);
  // The ref lives above the keyed screen and so survives its remounts. A press still waiting in a
  // replaced screen reads the present order through `newest()`, while its own `order` stays the
  // one it was made for.
  const newest = useRef(order);
  useEffect(() => {
    newest.current = order;
  }, [order]);
  // A link gives the route on top another order, and the exchange may change what one asks for. A press that was meant for
  // the first must neither close nor pay the other.
  return (
    <OrderScreen key={termsOf(order)} order={order} newest={() => newest.current} isAfterCreation={isAfterCreation} />
  );
}

/**
 * A full Record, like `presses` below: a new kind of button doesn't compile until it has both a
 * text and a handler.
 */
const titles: Record<OrderButton, TextKey> = {
  send: 'common.send',
  continue: 'order.continue',
  close: 'order.closeOrder',
  support: 'order.contactSupport',
};

interface OrderScreenProps {
  order: ChangellyTransaction;
  /**
   * Answers with the order at the time of the call, unlike `order`, which is fixed for the render.
   */
  newest: () => ChangellyTransaction;
  isAfterCreation: boolean;
}

function OrderScreen({ order, newest, isAfterCreation }: OrderScreenProps) {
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
  // These props are spread over everything behind the sheet while it is open. The sheet itself is
  // rendered outside that view, or it would be out of reach too.
  const outOfReach = useOutOfReach(isAsking);

  // The initialiser runs on mount only, so the atom keeps its identity from render to render. An
  // order with other terms gets its own atom, because the key remounts the screen.
  const [paidAtom] = useState(() => isPaidAtom(order, owner));
  const isPaid = useAtomValue(paidAtom);
  const isExpired = useHasRunOut(payableUntil(order.expiresAt));
  const isOwn = paysOutTo(order, owner);
  // The buttons, the payable state of the details and the payment all get this one object, so they
  // judge by the same facts.
  const situation = { isOwn, isPaid, isExpired, isLedger, isAfterCreation };
  const buttons = buttonsOf(order, situation);
  // The sheet doesn't come back by itself if the order can be closed again.
  if (isAsking && !buttons.includes('close')) setAsking(false);
  // As an effect event it reads the current order and owner without being a dependency. The effect
  // below therefore runs on mount only, which includes the remount for new terms. An order that
  // doesn't pay out to this owner is skipped.
  const expect = useEffectEvent(() => isOwn && expectDeposit(order, owner));
  // `void` drops the result, since React takes what an effect returns for its cleanup function.
  useEffect(() => void expect(), []);

  // Feeds a newer record to the route. If its terms differ, the key changes and this screen is
  // replaced, its open sheet included. Once the user is leaving, the parameters are left alone.
  const show = (latest: ChangellyTransaction) =>
    leaving().aborted || navigation.base.setParams({ changellyTransaction: latest });
  // Made anew on each render, so a press works with the order and situation that were on screen.
  // `newest` and `isInUse` are functions because their answers can change while the press is still
  // waiting.
  const payment = createOrderPayment({
    order,
    newest,
    owner,
    situation,
    dollars,
    // A link may have switched the wallet meanwhile.
    isInUse: () =>
      !!account &&
      !!currentOwner(isLedger)?.equals(account.address) &&
      !leaving().aborted &&
      navigation.base.isFocused(),
    show,
    showFailure,
    // `deposit` is spread last, so its fields win over fields of the same name in `params`. Only
    // the TON form is told whether the account is a Ledger.
    openForm: ({ chain, params }, deposit) =>
      chain === 'ton'
        ? navigation.navigateSimpleTransfer({ ...params, ...deposit }, { ledger: isLedger })
        : navigation.navigateSolanaSimpleTransfer({ ...params, ...deposit }),
  });
  // Reviews the order once more before closing it. A failed review is reported by `showFailure`
  // and leaves nothing to go on with, so the order isn't touched.
  const close = async (withdrawn: AbortSignal) => {
    const reviewed = await payment.review().catch(showFailure);
    // Whoever has thought better of it may be paying the order by now.
    if (!reviewed || withdrawn.aborted) return;
    // The order can't be closed any more: the sheet goes, and the newer record takes over the
    // screen with the buttons that fit it.
    if (!reviewed.buttons.includes('close')) {
      setAsking(false);
      show(reviewed.latest);
      return;
    }
    const isClosed = await resolve({ transactionId: order.id, toCurrency: order.toCurrency });
    // The user may have left during the request, so the signal is asked again before anything is
    // popped. If the order wasn't closed, the sheet stays open for another try.
    if (isClosed && !leaving().aborted) closeWhenOnTop(navigation.base, navigation.popToTop);
  };
  const presses: Record<OrderButton, () => void> = {
    send: () => run(payment.send),
    continue: isLedger ? navigation.navigateLedgerApp : navigation.navigateAndReplaceHome,
    // While an action runs the sheet doesn't open, so closing can't be started beside a payment
    // that is under way.
    close: () => isBusy || setAsking(true),
    support: onSupport,
  };

  // The loading note is either here or in the sheet, never in both. The shield is keyed by the
  // buttons: going from `send,close` to `support` changes the key and mounts a fresh one for its
  // 500 ms, just when other buttons have moved under the finger.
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
