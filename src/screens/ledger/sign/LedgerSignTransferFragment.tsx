/*
 * Shows an order for a hardware wallet as a summary and has it signed once the user confirms.
 * Account, request and signing are created at the first render and stay the same while the screen
 * lives. The signing follows the transport as it changes, and the loaded transfer reaches it when
 * the button is pressed.
 */
import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useNetwork } from '@/core/network';
import { t } from '@/i18n/t';
import { closeWhenOnTop } from '@/navigation/closeWhenOnTop';
import { fragment, useParams } from '@/navigation/fragment';
import { RequestShield } from '@/navigation/RequestShield';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { useLedgerTransport } from '@/security/ledger/useLedgerTransport';
import { useIsImpostor } from '@/sync/history/useIsImpostor';
import { SheetHeader } from '@/ui/components/SheetHeader';
import { useAction } from '@/ui/components/useAction';
import { once } from '@/ui/feedback/once';
import { showAlert } from '@/ui/feedback/showAlert';
import { ConfirmationFrame } from '@/ui/transfer/ConfirmationFrame';
import { TransferSkeleton } from '@/ui/transfer/TransferSkeleton';
import { useReading } from '@/ui/transfer/useReading';
import { ConfirmButton } from '../../transfer/confirm/components/ConfirmButton';
import { TransferSingle } from '../../transfer/confirm/components/TransferSingle';
import { ledgerRequest } from '../../transfer/confirm/data/ledgerRequest';
import type { LoadedTransfer } from '../../transfer/confirm/data/loadedTransfer';
import type { LoadRefusal } from '../../transfer/confirm/data/loadTransfer';
import { hasToBeRead } from '../../transfer/confirm/data/summary';
import { useLoadedTransfer, usePayerBalance } from '../../transfer/confirm/data/useLoadedTransfer';
import { createSigning, type Signing } from './data/signAndSend';

/** Where every order of a hardware wallet is seen before the device is asked, whoever wants it. */
export const LedgerSignTransferFragment = fragment(LedgerSignTransferScreen);

function LedgerSignTransferScreen() {
  const navigation = useTypedNavigation();
  const params = useParams<'LedgerSignTransfer'>();
  const network = useNetwork();
  const ledger = useLedgerTransport();

  // Kept from the first render, so a later change of the account in use can't put this order on
  // another one. Without an account `request` is undefined too, and the effect below goes back.
  const [addr] = useState(ledger.addr);
  const [request] = useState(() => addr && ledgerRequest(addr, network, params.order));
  // `goBack` can be called by the effect, by the alert of a refusal and by the signing, hence
  // `once`.
  const [exits] = useState(() => ({
    goBack: once(() => closeWhenOnTop(navigation.base)),
    // With a callback it goes one step back, to the screen that asked; without one, to the top of
    // the stack.
    leave: () => closeWhenOnTop(navigation.base, params.callback ? navigation.goBack : navigation.popToTop),
  }));
  const [signing] = useState(() => {
    const caller = { ...params, isForPage: !!params.order.app };
    return createSigning(caller, { ...exits, addr, order: params.order }, ledger);
  });
  // It stands before the next effect because effects run in order: on mounting, the signing gets
  // the current transport before it is told to need a device.
  useEffect(() => signing.follow(ledger), [signing, ledger]);

  // Its dependencies never change, so it runs on mounting and closes the signing on leaving.
  // `close` is passed without its object, so it must not rely on `this`.
  useEffect(() => {
    if (request) signing.needDevice();
    else exits.goBack();
    return signing.close;
  }, [request, signing, exits]);

  const onRefused = ({ title, message }: LoadRefusal) => {
    signing.refuse();
    showAlert(title, message, [{ text: t('common.back'), onPress: exits.goBack }]);
  };
  // It needs no device, so the summary waits while one is connected.
  const transfer = useLoadedTransfer({ request, confirmation: signing, onRefused });

  return (
    <>
      <SheetHeader onBackPressed={navigation.goBack} />
      {transfer ? <Summary transfer={transfer} text={params.text} signing={signing} /> : <TransferSkeleton />}
    </>
  );
}

interface SummaryProps {
  transfer: LoadedTransfer;
  /**
   * Laid over the loaded transfer for display only; `confirm` gets the transfer without it.
   */
  text: string | null;
  signing: Signing;
}

function Summary({ transfer, text, signing }: SummaryProps) {
  const balance = usePayerBalance(transfer);
  const isImpostor = useIsImpostor();
  const [isBusy, run] = useAction();
  // Tells the two halves of a busy button apart: before the device has signed, and after it, while
  // the rest is still running.
  const [isSigned, setSigned] = useState(false);
  const confirm = () =>
    run(() => {
      // Cleared first, or a second attempt would begin with the button already marked as signed.
      setSigned(false);
      return signing.confirm(transfer, { balance, isImpostor, tellSigned: () => setSigned(true) });
    });
  // Links three parts: the frame reports scrolling to it, the head its layout, and the button gets
  // the result. The shield is mounted only when the reading is done.
  const reading = useReading(hasToBeRead(transfer, balance));
  const title = t('hardwareWallet.actions.confirmOnLedger');
  const button = <ConfirmButton {...{ title, reading, isBusy, isSigned }} onPress={confirm} />;
  return (
    <View style={styles.fill}>
      <ConfirmationFrame button={button} scroll={reading.scroll}>
        <TransferSingle transfer={{ ...transfer, text }} balance={balance} onHeadLayout={reading.onWholeLayout} />
      </ConfirmationFrame>
      {reading.isDone ? <RequestShield /> : null}
    </View>
  );
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
});
