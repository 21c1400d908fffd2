/*
 * Shows an order as it will be carried out and has it signed once the user agrees. Payer, request,
 * exits and confirmation are each created on the first render and kept, so later renders work on
 * the same order. useLoadedTransfer turns the request into a transfer, with a skeleton in its
 * place until then, or reports a refusal. LoadedView then passes the transfer it shows to the
 * confirmation, which was given the exits to leave by. Only the choice of gasless payment can
 * change meanwhile, and it is passed to the loading again.
 */
import { StackActions } from '@react-navigation/native';
import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { getCurrentAddress } from '@/core/appState/appState';
import { applyReturnStrategy } from '@/core/links/applyReturnStrategy';
import { useNetwork } from '@/core/network';
import { t } from '@/i18n/t';
import { closeWhenOnTop } from '@/navigation/closeWhenOnTop';
import { fragment, useParams } from '@/navigation/fragment';
import type { TransferParams } from '@/navigation/params/transfer';
import { RequestShield } from '@/navigation/RequestShield';
import { type TypedNavigation, useTypedNavigation } from '@/navigation/typedNavigation';
import { useBackKey } from '@/navigation/useBackKey';
import type { Agreement } from '@/security/lock/agreement';
import { useNuvelaProfile } from '@/sync/card/useNuvelaProfile';
import { useIsImpostor } from '@/sync/history/useIsImpostor';
import { SheetHeader } from '@/ui/components/SheetHeader';
import { useAction } from '@/ui/components/useAction';
import { once } from '@/ui/feedback/once';
import { showAlert } from '@/ui/feedback/showAlert';
import { ConfirmationFrame } from '@/ui/transfer/ConfirmationFrame';
import { TransferSkeleton } from '@/ui/transfer/TransferSkeleton';
import { useReading } from '@/ui/transfer/useReading';
import { useSigningKeys } from '../data/useSigningKeys';
import { ConfirmButton } from './components/ConfirmButton';
import { TransferBatch } from './components/TransferBatch';
import { TransferSingle } from './components/TransferSingle';
import { type Confirmation, createConfirmation } from './data/confirmation';
import type { LoadedTransfer } from './data/loadedTransfer';
import type { LoadRefusal } from './data/loadTransfer';
import { hasToBeRead } from './data/summary';
import { useLoadedTransfer, usePayerBalance } from './data/useLoadedTransfer';

/** Where every order of a software wallet is seen and confirmed, whoever asks for it. */
export const TransferFragment = fragment(TransferScreen);

function TransferScreen() {
  const navigation = useTypedNavigation();
  const params = useParams<'Transfer'>();
  const network = useNetwork();
  const { authenticate, isSigning } = useSigningKeys();
  const [isGasless, setGasless] = useState(params.useGasless ?? false);
  // Used both by the refusal alert and by the confirmation. It only changes the state, and the new
  // value reaches useLoadedTransfer on the next render.
  const payInCoins = () => setGasless(false);

  // Fixed on the first render. Switching the wallet while the screen is open doesn't change who
  // pays or whose keys are asked for.
  const [payer] = useState(getCurrentAddress);
  // Kept in state so that it is the same object on each render. The payer's fields come first in
  // the spread, so isLedger is false here whatever they say.
  const [request] = useState(() => {
    const { order, text, isExact } = params;
    return { account: { ...payer, isLedger: false }, network, order, text, isExact };
  });
  const [exits] = useState(() => exitsOf(navigation, params));
  const askForKeys = (agreement: Agreement) => authenticate({ selectedAccount: payer, cancelable: true, agreement });
  // The confirmation keeps the functions of the first render. That works for askForKeys because
  // the payer is fixed, and for payInCoins because a state setter never changes.
  const [confirmation] = useState(() => {
    const caller = { ...params, isForPage: !!params.back && !!params.order.app };
    return createConfirmation(caller, { ...exits, authenticate: askForKeys, payInCoins });
  });
  // close is the effect's cleanup, so it runs when the screen is unmounted, whichever way it was
  // left.
  useEffect(() => confirmation.close, [confirmation]);
  // Undefined when the order names no return strategy.
  useBackKey(exits.returnToApp);

  // A refusal that coins can get round leaves the confirmation open, since payInCoins may still
  // lead to a transfer. Any other refusal ends it, and the alert's only button abandons the order.
  const onRefused = ({ title, message, canPayInCoins }: LoadRefusal) => {
    const back = { text: t('common.back'), onPress: exits.abandon };
    const pay = { text: t('transfer.error.gaslessCooldownPayTon'), onPress: payInCoins };
    showAlert(title, message, canPayInCoins ? [pay, { ...back, style: 'cancel' }] : [back]);
    if (!canPayInCoins) confirmation.refuse();
  };
  const transfer = useLoadedTransfer({ request, confirmation, isGasless, onRefused });

  return (
    <>
      <SheetHeader onBackPressed={navigation.goBack} onClosePressed={() => navigation.navigateAndReplaceHome()} />
      {transfer ? (
        <LoadedView {...{ transfer, confirmation, isSigning }} onSetUseGasless={setGasless} />
      ) : (
        <TransferSkeleton />
      )}
    </>
  );
}

interface LoadedViewProps {
  transfer: LoadedTransfer;
  confirmation: Confirmation;
  isSigning: boolean;
  onSetUseGasless: (isGasless: boolean) => void;
}

/**
 * Rendered only with a loaded transfer, so its hooks can rely on one. A single message gets the
 * detailed view and several get the batch view, but both share one button and one reading state.
 */
function LoadedView({ transfer, confirmation, isSigning, onSetUseGasless }: LoadedViewProps) {
  const { account, messages } = transfer;
  const balance = usePayerBalance(transfer);
  const quillonID = useNuvelaProfile(account.address)?.userId;
  const isImpostor = useIsImpostor();
  const [isBusy, run] = useAction();
  // Passes on the very transfer and balance that this render shows, so what is confirmed is what
  // was on the screen.
  const confirm = () => run(() => confirmation.confirm(transfer, { balance, quillonID, isImpostor }));
  const reading = useReading(hasToBeRead(transfer, balance));
  const { scroll, onWholeLayout, onListEnd } = reading;
  const button = <ConfirmButton reading={reading} isBusy={isBusy} isSigned={isSigning} onPress={confirm} />;

  return (
    <View style={styles.fill}>
      {messages.length === 1 ? (
        <ConfirmationFrame button={button} scroll={scroll}>
          <TransferSingle
            transfer={transfer}
            balance={balance}
            onSetUseGasless={onSetUseGasless}
            isBusy={isBusy}
            onHeadLayout={onWholeLayout}
          />
        </ConfirmationFrame>
      ) : (
        <TransferBatch transfer={transfer} button={button} scroll={scroll} onCardsEnd={onListEnd} />
      )}
      {reading.isDone ? <RequestShield /> : null}
    </View>
  );
}

/** The ways off the screen. Each waits for whatever has come over it meanwhile. */
function exitsOf({ base, goBack, popToTop }: TypedNavigation, { back, source }: TransferParams) {
  // Wraps an exit so that it can be handed out now and called later, when closeWhenOnTop decides
  // about the moment.
  const later = (close: () => void) => () => closeWhenOnTop(base, close);
  // Pops one screen if back is absent or zero. With a back of 2, this screen and the one below it
  // go.
  const closeScreens = () => base.dispatch(StackActions.pop(back || 1));
  const strategy = source?.returnStrategy;
  // Going back may come here a second time, by way of the back key's handler.
  const apply = strategy ? once(() => applyReturnStrategy(strategy)) : undefined;
  const returnToApp =
    apply &&
    (() => {
      // The screen is left before the strategy is applied. If this leads in here again, the
      // strategy is still applied a single time.
      goBack();
      apply();
    });
  return {
    returnToApp,
    // Takes one of three ways. Without a return strategy it closes as many screens as back says,
    // or goes to the top if there is no back. With one it returns to the app while the agreement
    // holds, and otherwise goes to the top as well.
    leave: (agreement: Agreement) =>
      closeWhenOnTop(base, () => {
        // Called directly and not through later, because this already runs inside closeWhenOnTop.
        if (!returnToApp) (back ? closeScreens : popToTop)();
        // Whoever comes back later than that doesn't expect another app.
        else if (agreement.holds()) returnToApp();
        else popToTop();
      }),
    /** After an order that can't be sent. */
    abandon: later(closeScreens),
    goBack: later(goBack),
  };
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
});
