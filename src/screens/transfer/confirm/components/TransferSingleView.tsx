/*
 * Lays out everything a confirmation says about one message: who asks, a card for each gain, the
 * rows with sender, recipients, purpose and gas, then the comment and the network fee. The props
 * arrive worked out, and the main component settles three questions before it draws: which
 * operation may be named, whose text is the comment, and whether the fee is paid in the token. The
 * smaller components below draw single rows from those answers. Nothing is kept here between
 * renders, so switching the way of payment is up to the caller.
 */
import type { ReactNode } from 'react';
import { StyleSheet, View, type ViewProps } from 'react-native';
import { logos } from '@/core/money/logos';
import { useNetwork } from '@/core/network';
import { t } from '@/i18n/t';
import type { OrderApp } from '@/navigation/params/transfer';
import { useOwnNuvelaAccounts } from '@/sync/parties/ownNuvelaAccounts';
import type { Operation, OperationText } from '@/sync/transfers/resolveOperation';
import type { Address } from '@/ton/address';
import { withFirmHyphens } from '@/ui/addresses/ellipsiseAddress';
import { AboutIconButton } from '@/ui/components/AboutIconButton';
import { ItemSwitch } from '@/ui/components/ItemSwitch';
import { WImage } from '@/ui/components/WImage';
import { feeText, operationText } from '@/ui/format/amountTexts';
import { Icon } from '@/ui/icons/Icon';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';
import { useFeeFiatText } from '@/ui/transfer/amounts';
import { useProvenOp } from '@/ui/transfer/mayNameService';
import { NuvelaOpView } from '@/ui/transfer/NuvelaOpView';
import { nuvelaOpOf } from '@/ui/transfer/nuvelaOp';
import { CopiesAddress, FromRow, useRecipient } from '@/ui/transfer/parties';
import { CommentRow, Row, Rows } from '@/ui/transfer/rows';
import type { Gain, TransferFees } from '../data/loadedTransfer';
import { isCardService, isUnusualCommission, isUnusualGas, type Shares } from '../data/summary';
import { AppRequester } from './AppRequester';
import { MeantFor, NotActiveNote, UnusualGasNote } from './notes';
import { NftRow, OwnContract } from './ownContracts';
import { TransferHead } from './TransferHead';
import { useShownAddress } from './useTarget';

export interface TransferSingleViewProps {
  sender: Address;
  /** The sender is an account of a hardware wallet. */
  isLedger?: boolean;
  app?: OrderApp;
  operation: Operation;
  /** The message's body, or what its tokens take along, is for a contract: it is no comment. */
  isContractCall: boolean;
  /**
   * Its `gains` need at least one entry, with one entry per address, because the raw address is
   * the key in both the list of cards and the list of rows.
   */
  shares: Shares;
  /**
   * Came with the order, and isn't signed: it is shown only as what the caller says of a contract call. On a hardware wallet
   * the caller is this wallet.
   */
  text?: string | null;
  /**
   * The type decides the unit of `value`: base units of the token when it is 'gasless', otherwise
   * nanotons.
   */
  fees: TransferFees;
  /** Draws the switch, while the fee is paid in the token. */
  onSetUseGasless?: (useGasless: boolean) => void;
  /** The switch can't be moved. */
  isBusy?: boolean;
  /** What else it may do. */
  notes?: ReactNode;
  /** Of the groups that say who gets how much. */
  onHeadLayout?: ViewProps['onLayout'];
}

/** The groups that describe one message, to stand in a `ConfirmationFrame`. */
export function TransferSingleView(props: TransferSingleViewProps) {
  const { sender, isLedger, app, operation, shares, text, fees } = props;
  const { isContractCall, onSetUseGasless, isBusy } = props;
  const network = useNetwork();
  const { gains, gas } = shares;
  // The first gain speaks for the message: its token and recipient decide the purpose, the NFT row
  // and the fee's unit, and its card alone carries the notes.
  const { target, token } = gains[0]!;
  const { friendly } = useRecipient(target.address);
  const isOwnAccount = useOwnNuvelaAccounts().has(friendly);

  // Tokens that go to one of the user's own accounts count as a top-up, whatever operation was
  // read from the body. NFTs, and coins without a token, keep `operation.op`.
  const claimed = token && !token.isNft && isOwnAccount ? jettonTopUp : operation.op;
  // The claim isn't shown as it is. Only what this hook gives back reaches the purpose row and
  // `NuvelaOpView`; without a result both are left out.
  const op = useProvenOp(claimed, friendly, { isOutgoing: true, hasTokens: !!token });
  const nuvelaOp = nuvelaOpOf(op);
  // The order's unsigned text is used only for a contract call. Beside a plain payment it is
  // ignored, and the comment from the message itself is shown.
  const comment = isContractCall ? text : operation.comment;
  // Paid in the token, a fee of 50_000n with six decimals reads as 0.05 in the gas row, and the
  // group for the network fee disappears. The check for an unusual amount changes too: the
  // commission is then measured against the token, not the gas in coins.
  const isGasless = fees.type === 'gasless';

  // The gasless switch is drawn as on without exception, since it exists only while the fee is
  // paid in the token. Moving it changes nothing here: the caller has to load the order again with
  // other fees, after which the switch is gone.
  return (
    <>
      {app ? <AppRequester app={app} /> : null}
      <View onLayout={props.onHeadLayout} style={styles.heads}>
        {gains.map((gain) => (
          <TransferHead key={gain.target.address.toRawString()} sender={sender} gain={gain}>
            {gain === gains[0] ? props.notes : null}
          </TransferHead>
        ))}
      </View>
      {nuvelaOp ? <NuvelaOpView op={nuvelaOp} account={friendly} /> : null}
      <Rows>
        <FromRow sender={sender} isLedger={isLedger} />
        {gains.map((gain) => (
          <ToRow key={gain.target.address.toRawString()} {...gain} />
        ))}
        {token?.isNft ? <NftRow nft={token} /> : null}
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

/**
 * A press copies `shown` itself, not the text that `withFirmHyphens` prepares for display. Below
 * it come the notes on whom the payment is meant for and on an inactive target.
 */
function ToRow({ target, meantFor }: Gain) {
  const shown = useShownAddress(target);
  return (
    <View>
      <CopiesAddress address={shown}>
        <CommentRow
          label={t('common.to')}
          text={withFirmHyphens(shown)}
          detail={target.jetton ? <OwnContract jetton={target.jetton} /> : null}
        />
      </CopiesAddress>
      {meantFor ? <MeantFor address={meantFor} /> : null}
      {target.active ? null : <NotActiveNote />}
    </View>
  );
}

/**
 * Kept outside the component, so that `useProvenOp` gets the same object at each render.
 */
const jettonTopUp: OperationText = { res: 'known.nuvela.accountJettonTopUp' };

/**
 * Says with a picture that a contract is called. The logo depends on the network as well as the
 * app, because `isCardService` is asked about both.
 */
function ContractRow({ app }: { app?: OrderApp }) {
  const theme = useTheme();
  const network = useNetwork();
  return (
    <Row label={t('transfer.smartContract')}>
      {isCardService(app, network) ? (
        <WImage requireSource={logos.Img_NuvelaAccounts} width={32} height={32} borderRadius={16} />
      ) : (
        <View style={[styles.badge, { backgroundColor: theme.divider }]}>
          <Icon name="document" size={18} color={theme.textPrimary} />
        </View>
      )}
    </Row>
  );
}

/**
 * `fee` is in nanotons; its worth in the user's currency stands below it. The parent leaves this
 * group out when a relay is paid.
 */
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
  heads: { gap: 16 },
  switch: { minHeight: 0, padding: 0, borderRadius: 0, outlineOffset: 4 },
  badge: { width: 32, height: 32, borderRadius: 16, alignItems: 'center', justifyContent: 'center' },
  about: { position: 'relative', top: 0, left: 0 },
});
