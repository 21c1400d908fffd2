import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useNetwork } from '@/core/network';
import { t } from '@/i18n/t';
import { closeWhenOnTop } from '@/navigation/closeWhenOnTop';
import { fragment, useParams } from '@/navigation/fragment';
import { RequestShield } from '@/navigation/RequestShield';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { useLedgerTransport } from '@/security/ledger/useLedgerTransport';
import { useAccountLite } from '@/sync/chain/accountLite';
import { RoundButton } from '@/ui/components/RoundButton';
import { SheetHeader } from '@/ui/components/SheetHeader';
import { once } from '@/ui/feedback/once';
import { showAlert } from '@/ui/feedback/showAlert';
import { ConfirmationFrame } from '@/ui/transfer/ConfirmationFrame';
import { TransferSkeleton } from '@/ui/transfer/TransferSkeleton';
import { TransferSingleView } from '../../transfer/confirm/components/TransferSingleView';
import { callsContract, operationOf, shownTarget } from '../../transfer/confirm/data/summary';
import type { PreparedTransfer } from './data/prepareTransfer';
import { createSigning, type Signing } from './data/signAndSend';
import { usePreparedTransfer } from './data/usePreparedTransfer';

/** Where every order of a hardware wallet is seen before the device is asked, whoever wants it. */
export const LedgerSignTransferFragment = fragment(LedgerSignTransferScreen);

function LedgerSignTransferScreen() {
  const navigation = useTypedNavigation();
  const params = useParams<'LedgerSignTransfer'>();
  const network = useNetwork();
  const ledger = useLedgerTransport();

  const [request] = useState(() => ledger.addr && { addr: ledger.addr, network, order: params.order });
  const [exits] = useState(() => ({
    goBack: once(() => closeWhenOnTop(navigation.base)),
    leave: () => closeWhenOnTop(navigation.base, params.callback ? navigation.goBack : navigation.popToTop),
  }));
  const [signing] = useState(() => createSigning(params, exits, ledger));
  useEffect(() => signing.follow(ledger), [signing, ledger]);

  useEffect(() => {
    if (request) signing.needDevice();
    else exits.goBack();
    return signing.close;
  }, [request, signing, exits]);

  const transfer = usePreparedTransfer(request, signing, ({ title, message }) => {
    signing.refuse();
    showAlert(title, message, [{ text: t('common.back'), onPress: exits.goBack }]);
  });

  return (
    <>
      <SheetHeader onBackPressed={navigation.goBack} />
      {transfer ? <Summary transfer={transfer} text={params.text} signing={signing} /> : <TransferSkeleton />}
    </>
  );
}

interface SummaryProps {
  transfer: PreparedTransfer;
  text: string | null;
  signing: Signing;
}

function Summary({ transfer, text, signing }: SummaryProps) {
  const { wallet, network, order, message, state, fees } = transfer;
  const live = useAccountLite(wallet.address);
  const balance = live && live.block > state.block ? live.balance : state.balance;
  const confirm = () => signing.confirm(transfer, balance);

  return (
    <View style={styles.fill}>
      <ConfirmationFrame button={<RoundButton title={t('hardwareWallet.actions.confirmOnLedger')} action={confirm} />}>
        <TransferSingleView
          sender={wallet.address}
          isLedger
          app={order.app}
          operation={operationOf(message, network)}
          isContractCall={callsContract(message)}
          target={shownTarget(message)}
          amount={order.amountAll ? balance : order.amount}
          token={message.token}
          text={text}
          fees={{ type: 'ton', value: fees }}
        />
      </ConfirmationFrame>
      <RequestShield />
    </View>
  );
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
});
