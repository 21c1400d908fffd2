/*
 * Holds the form for a transfer on either of two chains. The recipient lives in one reducer, fed
 * by typing, search, card accounts and scanned codes, and its address type decides whether the TON
 * or the Solana hook supplies the amount, comment and send action. Both hooks run on each render,
 * and active points at the one in charge. Which field is selected is kept apart from that and
 * decides the title, the layout and what the back key does. New route parameters replace the whole
 * form.
 */
import { useFocusEffect } from '@react-navigation/native';
import { useEffect, useReducer, useState } from 'react';
import { Keyboard } from 'react-native';
import { MaestraEvent } from '@/core/analytics/marketing';
import { type ScreenAccount, useScreenAccount } from '@/core/appState/useScreenAccount';
import { SOLANA_SCHEME } from '@/core/links/linkForms';
import { useNetwork } from '@/core/network';
import { t } from '@/i18n/t';
import { closeWhenOnTop } from '@/navigation/closeWhenOnTop';
import { fragment, useParams } from '@/navigation/fragment';
import { useQRCodeHandler } from '@/navigation/links/useQRCodeHandler';
import type { AddressSearchItem } from '@/navigation/params/settings';
import type { SimpleTransferParams, SolanaSimpleTransferParams } from '@/navigation/params/transfer';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { useTrackPageView } from '@/navigation/useTrackPageView';
import { onBackKey } from '@/platform/backKey';
import { isSolanaAddress } from '@/solana/address';
import { SheetHeader } from '@/ui/components/SheetHeader';
import { usePrevious } from '@/ui/components/usePrevious';
import { useSolanaSimpleTransfer } from '../solana/data/useSolanaSimpleTransfer';
import { SimpleTransferAddress } from './components/recipient/SimpleTransferAddress';
import { TransferHeader } from './components/recipient/TransferHeader';
import { SimpleTransferAmount } from './components/SimpleTransferAmount';
import { SimpleTransferComment } from './components/SimpleTransferComment';
import { SimpleTransferFees } from './components/SimpleTransferFees';
import { SimpleTransferFooter } from './components/SimpleTransferFooter';
import { SimpleTransferLayout } from './components/SimpleTransferLayout';
import { addressInputReducer, initialAddressInput, pickAction, shortTarget } from './data/addressInput';
import type { CardRecipient } from './data/cardRecipients';
import { SelectedInput } from './data/selectedInput';
import { type SimpleTransferState, useSimpleTransfer } from './data/useSimpleTransfer';

/** Where the user says whom they pay, what and how much. */
export const SimpleTransferFragment = fragment(SimpleTransferScreen);

function SimpleTransferScreen() {
  const params = useParams<'SimpleTransfer'>() as RouteParams;
  const account = useScreenAccount();
  // A link may bring new parameters to the open screen. Nothing of the last request may go with the new one.
  const [form, setForm] = useState({ params, key: 0 });
  // Setting state during render makes React render again before it goes on to the children, so no
  // form is shown with the old parameters. The comparison is by identity: a new object with equal
  // contents also raises the key, say from 0 to 1, which mounts a new SendForm with fresh state.
  if (form.params !== params) setForm({ params, key: form.key + 1 });
  return account && <SendForm key={form.key} params={form.params} account={account} />;
}

type RouteParams = SimpleTransferParams | SolanaSimpleTransferParams;

const none = {};

/** The two chains mean different things by an amount and a callback, so only one of them gets the parameters. */
function paramsByChain(params: RouteParams): { ton: SimpleTransferParams; solana: SolanaSimpleTransferParams } {
  // An explicit blockchain wins over the look of the target: a Solana address that comes with
  // another chain named still goes to the TON side. The address is examined only when no chain is
  // given, and a missing target counts as TON.
  return params.blockchain === 'solana' || (!params.blockchain && isSolanaAddress(params.target ?? ''))
    ? { ton: none, solana: params as SolanaSimpleTransferParams }
    : { ton: params as SimpleTransferParams, solana: none };
}

function SendForm({ params, account }: { params: RouteParams; account: ScreenAccount }) {
  const navigation = useTypedNavigation();
  const { isTestnet } = useNetwork();
  useTrackPageView(MaestraEvent.ViewSendPage);
  // A link may select another wallet under the screen. The caller has asked this one.
  const [asked] = useState(account.addressString);
  // Without a callback nobody waits for this wallet's answer, and the form may go on with the new
  // one.
  const isVoid = !!params.callback && asked !== account.addressString;
  // Leaving is a side effect, so it waits until the render is committed.
  useEffect(() => {
    if (isVoid) closeWhenOnTop(navigation.base);
  }, [isVoid, navigation]);

  // Split once per form; parameters that arrive later mount a new form and are split there.
  const [{ ton: tonParams, solana: solanaParams }] = useState(() => paramsByChain(params));
  const initTarget = params.target ?? '';
  const [recipient, dispatch] = useReducer(addressInputReducer, initialAddressInput(initTarget, tonParams.domain));
  // With both a target and an amount given, the form opens with no field selected. If either is
  // missing, it starts at the address.
  const [selected, select] = useState<SelectedInput | null>(initTarget && params.amount ? null : SelectedInput.ADDRESS);
  const [isScrolling, setIsScrolling] = useState(false);

  const ton = useSimpleTransfer({ params: tonParams, account, recipient });
  // A hardware wallet has no Solana companion: for it such an address is no recipient.
  const isSolana = recipient.addressType === 'solana' && !account.isLedger;
  // Hooks can't be called conditionally, so the Solana one runs for a TON recipient too, with an
  // empty target.
  const solana = useSolanaSimpleTransfer({ params: solanaParams, account, target: isSolana ? recipient.target : '' });
  const active = isSolana ? solana : ton;
  // On the TON side null stands for no recipient yet, while false still counts as one. The amount
  // and comment fields depend on this.
  const hasRecipient = isSolana || ton.targetAddressValid !== null;

  const deselect = () => {
    select(null);
    Keyboard.dismiss();
  };
  // Only the key: the close button and a scanned link leave the screen whatever is selected.
  const isEditing = selected !== null;
  // The callback is new on each render, so the key's handler is registered again and sees the
  // current isEditing. The first press only ends the editing; with nothing selected the handler
  // returns false and leaves the key to others.
  useFocusEffect(() =>
    onBackKey(() => {
      if (isEditing) deselect();
      return isEditing;
    }),
  );

  // The two forms' records change with each key; these functions last.
  const { setComment } = ton;
  const { setComment: setSolanaComment } = solana;
  const pick = (item: AddressSearchItem) => {
    const action = pickAction(item, isTestnet);
    dispatch(action);
    // The dispatch shows only in the next render, and recipient still holds the old target here,
    // so the new one is passed along with the memo.
    if (item.memo) setComment(item.memo, action.target);
  };
  const pickCardAccount = ({ chain, name, target, memo }: CardRecipient) => {
    // The field shows the account's name with a shortened address as suffix, while target keeps
    // the full address.
    dispatch({ type: 'input-target', input: name, target, suffix: shortTarget(target), addressType: chain });
    // The chain is taken from the picked account, because isSolana still describes the previous
    // recipient. Without a memo the comment stays as it was.
    if (memo) (chain === 'solana' ? setSolanaComment : setComment)(memo, target);
  };
  // Gets the TON form's values, so what was entered for Solana is not carried over by a scan.
  const scanTransfer = useScan(ton, tonParams);
  const onQRCodeRead = (text: string) => {
    // The code of a Solana wallet is a link.
    const address = text.replace(`${SOLANA_SCHEME}:`, '');
    // For a hardware wallet a Solana code goes the general way, with its scheme still in the text.
    // Other wallets take the bare address into the open form, which keeps the rest of the entries.
    if (isSolanaAddress(address) && !account.isLedger) dispatch({ type: 'input', input: address });
    else scanTransfer(text);
  };

  // While the address is selected the title asks for the recipient; with another field selected, a
  // header with the target replaces it.
  const isAddress = selected === SelectedInput.ADDRESS;
  return (
    <SimpleTransferLayout
      selected={selected}
      setIsScrolling={setIsScrolling}
      headerComponent={
        <SheetHeader
          title={t(isAddress ? 'common.recipient' : 'transfer.title')}
          titleComponent={
            isEditing && !isAddress ? <TransferHeader target={recipient.target} sender={account.address} /> : undefined
          }
          onClosePressed={navigation.goBack}
        />
      }
      addressComponent={
        <SimpleTransferAddress
          account={account}
          state={recipient}
          dispatch={dispatch}
          initTarget={initTarget}
          initialBlockchain={params.blockchain}
          hasRecipient={hasRecipient}
          isActive={isAddress}
          onInputFocus={select}
          onInputSubmit={deselect}
          onQRCodeRead={onQRCodeRead}
          onSearchItemSelected={pick}
          onCardAccountSelected={pickCardAccount}
        />
      }
      amountComponent={
        hasRecipient && <SimpleTransferAmount {...active.amountState} isSolana={isSolana} onInputFocus={select} />
      }
      commentComponent={
        hasRecipient && (
          <SimpleTransferComment
            commentString={active.commentString}
            setComment={active.setComment}
            commentError={ton.commentError}
            hasPayload={!isSolana && ton.hasPayload}
            isKnown={!!ton.known}
            isActive={selected === SelectedInput.COMMENT}
            isScrolling={isScrolling}
            onInputFocus={select}
          />
        )
      }
      feesComponent={
        ton.targetAddressValid && ton.estimation ? (
          <SimpleTransferFees estimation={ton.estimation} estimationPrice={ton.estimationPrice} />
        ) : null
      }
      footerComponent={
        <SimpleTransferFooter
          isEditing={isEditing}
          onNext={hasRecipient ? deselect : undefined}
          continueDisabled={active.continueDisabled}
          continueLoading={active.continueLoading}
          doSend={active.doSend}
        />
      }
    />
  );
}

/** A scanned transfer opens the screen anew, and keeps of what was entered all that it doesn't bring itself. */
function useScan({ commentString, amountState }: SimpleTransferState, { stateInit = null }: SimpleTransferParams) {
  const { amount, selectedAsset: asset } = amountState;
  const handleCode = useQRCodeHandler();
  // The returned function reads this record when a code arrives, so it does not depend on the
  // values of the render that created it. As long as the record is empty, a scan does nothing.
  const latest = usePrevious({ handleCode, simpleTransferData: { commentString, amount, asset, stateInit } });
  return (text: string) => {
    if (!latest.current) return;
    const { handleCode, simpleTransferData } = latest.current;
    handleCode(text, 'simple-transfer', { simpleTransferData });
  };
}
