import { StyleSheet, View, type ViewProps } from 'react-native';
import { logos } from '@/core/money/logos';
import { useNetwork } from '@/core/network';
import { useAddressFormatsHistory } from '@/core/preferences/addressFormats';
import { t } from '@/i18n/t';
import type { OrderApp } from '@/navigation/params/transfer';
import { nuvelaUrl } from '@/sync/card/nuvelaUrl';
import { useOwnNuvelaAccounts } from '@/sync/parties/ownNuvelaAccounts';
import type { Operation, OperationText } from '@/sync/transfers/resolveOperation';
import type { Address } from '@/ton/address';
import type { ExtraCurrency } from '@/ton/tlb/currency';
import { withFirmHyphens } from '@/ui/addresses/ellipsiseAddress';
import { AboutIconButton } from '@/ui/components/AboutIconButton';
import { ItemSwitch } from '@/ui/components/ItemSwitch';
import { WImage } from '@/ui/components/WImage';
import { feeText, operationText } from '@/ui/format/amountTexts';
import { Icon } from '@/ui/icons/Icon';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';
import { TokenName, useFeeFiatText } from '@/ui/transfer/amounts';
import { useProvenOp } from '@/ui/transfer/mayNameService';
import { NuvelaOpView } from '@/ui/transfer/NuvelaOpView';
import { nuvelaOpOf } from '@/ui/transfer/nuvelaOp';
import { CopiesAddress, FromRow, useRecipient } from '@/ui/transfer/parties';
import { CommentRow, Row, Rows } from '@/ui/transfer/rows';
import type { LoadedToken, TransferFees, TransferTarget } from '../data/loadedTransfer';
import { divided, isUnusualCommission, isUnusualGas, otherParty } from '../data/summary';
import { AppRequester } from './AppRequester';
import { NftNote, NotActiveNote, UnusualGasNote } from './notes';
import { TransferHead } from './TransferHead';
import { useTarget } from './useTarget';

export interface TransferSingleViewProps {
  sender: Address;
  /** The sender is an account of a hardware wallet. */
  isLedger?: boolean;
  app?: OrderApp;
  operation: Operation;
  /** The message's body, or what its tokens take along, is for a contract: it is no comment. */
  isContractCall: boolean;
  /** Who gets the coins, or the tokens if there are any. */
  target: TransferTarget;
  /** The nanotons of the message. With a token, some are its gas. */
  amount: bigint;
  token: LoadedToken | null;
  extraCurrency?: ExtraCurrency;
  /**
   * Came with the order, and isn't signed: it is shown only as what the caller says of a contract call. On a hardware wallet
   * the caller is this wallet.
   */
  text?: string | null;
  fees: TransferFees;
  /** Draws the switch, while the fee is paid in the token. */
  onSetUseGasless?: (useGasless: boolean) => void;
  /** The switch can't be moved. */
  isBusy?: boolean;
  /** Of the group that says who gets how much. */
  onHeadLayout?: ViewProps['onLayout'];
}

/** The groups that describe one message, to stand in a `ConfirmationFrame`. */
export function TransferSingleView(props: TransferSingleViewProps) {
  const { sender, isLedger, app, operation, target, amount, token, extraCurrency, text, fees } = props;
  const { isContractCall, onSetUseGasless, isBusy } = props;
  const network = useNetwork();
  const { isTestnet } = network;
  const { friendly, known, contact } = useRecipient(target.address);
  const lastForm = useAddressFormatsHistory().getAddressFormat(target.address);
  const isOwnAccount = useOwnNuvelaAccounts().has(friendly);

  const bounceable = (!!known && !contact) || (lastForm ?? target.bounceable);
  const shown = target.address.toString({ testOnly: isTestnet, bounceable });
  const claimed = token && isOwnAccount ? jettonTopUp : operation.op;
  const op = useProvenOp(claimed, friendly, { isOutgoing: true, hasTokens: !!token });
  const nuvelaOp = nuvelaOpOf(op);
  const comment = isContractCall ? text : operation.comment;
  const isGasless = fees.type === 'gasless';
  const { coins, gas } = divided(amount, token);
  const other = otherParty(token, coins);

  return (
    <>
      {app ? <AppRequester app={app} /> : null}
      <View onLayout={props.onHeadLayout}>
        <TransferHead
          sender={sender}
          target={target}
          shown={shown}
          amount={coins}
          token={token}
          extraCurrency={extraCurrency}
        >
          {target.jetton?.isNft ? <NftNote /> : null}
        </TransferHead>
      </View>
      {nuvelaOp ? <NuvelaOpView op={nuvelaOp} account={friendly} /> : null}
      <Rows>
        <FromRow sender={sender} isLedger={isLedger} />
        <View>
          <CopiesAddress address={shown}>
            <CommentRow
              label={t('common.to')}
              text={withFirmHyphens(shown)}
              detail={target.jetton ? <TokenName jetton={target.jetton} /> : null}
            />
          </CopiesAddress>
          {target.active ? null : <NotActiveNote />}
        </View>
        {other ? <OtherPartyRow {...other} /> : null}
        {isContractCall ? <ContractRow app={app} /> : null}
        {op ? <Row label={t('transfer.purpose')} value={operationText(op)} /> : null}
        {gas || isGasless ? (
          <View>
            <Row
              label={t('transfer.gasFee')}
              value={feeText(isGasless ? [{ amount: fees.value, unit: token?.content }] : gas)}
            />
            {!isGasless && isUnusualGas(gas) ? <UnusualGasNote gas={gas} /> : null}
            {isGasless && token && isUnusualCommission(fees.value, token, network) ? <UnusualGasNote /> : null}
          </View>
        ) : null}
        {isGasless && onSetUseGasless ? (
          <ItemSwitch
            title={t('transfer.gaslessTransferSwitch', { symbol: token?.content?.symbol ?? t('jetton.token') })}
            value
            onChange={onSetUseGasless}
            disabled={isBusy}
            titleStyle={Typography.regular15_20}
            style={styles.switch}
          />
        ) : null}
      </Rows>
      {comment ? (
        <Rows>
          <CommentRow
            label={t('common.message')}
            origin={isContractCall && !isLedger ? t('transfer.requesterText') : null}
            text={comment}
          />
        </Rows>
      ) : null}
      {isGasless ? null : <NetworkFee fee={fees.value} />}
    </>
  );
}

function OtherPartyRow({ target, gets }: { target: TransferTarget; gets: string }) {
  const { isTestnet: testOnly } = useNetwork();
  const { name } = useTarget(target);
  const address = target.address.toString({ testOnly, bounceable: target.bounceable });
  return (
    <CopiesAddress address={address}>
      <CommentRow label={t('common.to')} text={withFirmHyphens(address)} detail={name ? `${gets}, ${name}` : gets} />
    </CopiesAddress>
  );
}

const jettonTopUp: OperationText = { res: 'known.nuvela.accountJettonTopUp' };

function ContractRow({ app }: { app?: OrderApp }) {
  const theme = useTheme();
  const isCardService = app?.domain === new URL(nuvelaUrl(useNetwork().isTestnet)).host;
  return (
    <Row label={t('transfer.smartContract')}>
      {isCardService ? (
        <WImage requireSource={logos.Img_NuvelaAccounts} width={32} height={32} borderRadius={16} />
      ) : (
        <View style={[styles.badge, { backgroundColor: theme.divider }]}>
          <Icon name="document" size={18} color={theme.textPrimary} />
        </View>
      )}
    </Row>
  );
}

function NetworkFee({ fee }: { fee: bigint }) {
  const worth = useFeeFiatText(fee);
  const title = t('txPreview.blockchainFee');
  return (
    <Rows>
      <Row
        label={title}
        about={
          <AboutIconButton title={title} description={t('txPreview.blockchainFeeDescription')} style={styles.about} />
        }
        value={feeText(fee)}
        detail={worth}
      />
    </Rows>
  );
}

const styles = StyleSheet.create({
  switch: { minHeight: 0, padding: 0, borderRadius: 0, outlineOffset: 4 },
  badge: { width: 32, height: 32, borderRadius: 16, alignItems: 'center', justifyContent: 'center' },
  about: { position: 'relative', top: 0, left: 0 },
});
