/*
 * Holds the state of the send form and takes a finished order on to its confirmation. The
 * recipient, the amount and the comment are gathered into one draft on each render; useOrder turns
 * that draft into an order and a fee, and the error checks read the same draft. Whatever speaks
 * against sending ends up in continueDisabled or in an error text. doSend tests the draft once
 * more before it navigates, because the wallet and the screen on top may change while it waits.
 */
import { useEffect, useState } from 'react';
import type { ScreenAccount } from '@/core/appState/useScreenAccount';
import { useNetwork } from '@/core/network';
import { useAddressFormatsHistory } from '@/core/preferences/addressFormats';
import { t } from '@/i18n/t';
import { currentOwner } from '@/navigation/links/linkContext';
import type { SimpleTransferParams } from '@/navigation/params/transfer';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { isOpenHere } from '@/sync/card/directDeposit';
import { type KnownWallet, useKnownWallets } from '@/sync/parties/knownWallets';
import { useOwnNuvelaAccounts } from '@/sync/parties/ownNuvelaAccounts';
import { usePrice } from '@/sync/prices/prices';
import { useGaslessConfig } from '@/sync/transfers/gasless';
import { useIsGasless } from '@/sync/transfers/useIsGasless';
import { type FriendlyAddress, parseFriendlyAddress } from '@/ton/address';
import { worthText } from '@/ui/format/fiat';
import { useJettonPayload } from '../../data/jettonPayload';
import { type NuvelaAccountTarget, nuvelaTargetOf } from '../../data/nuvelaTargets';
import type { SendState } from '../../data/sendState';
import type { AddressDomainInputState } from './addressInput';
import { isBeyondLedger, lacksMemo, type OrderDraft, paramsFor, signedComment } from './buildOrder';
import { callerAnswer } from './callerAnswer';
import { checkTransfer } from './checkTransfer';
import { type TonAmountState, useAmount } from './useAmount';
import { useComment } from './useComment';
import { useOrder } from './useOrder';

export interface SimpleTransferState extends SendState {
  amountState: TonAmountState;
  /**
   * Null as long as the recipient's target can't be parsed. doSend does nothing then.
   */
  targetAddressValid: FriendlyAddress | null;
  known?: KnownWallet;
  /** The message has a body from the caller, and so no comment. */
  hasPayload: boolean;
  commentError?: string;
  continueLoading: boolean;
  /** The fee in nanotons. Null until it is known, and when it is paid in the token. */
  estimation: bigint | null;
  estimationPrice?: string;
}

interface SimpleTransferInput {
  params: SimpleTransferParams;
  account: ScreenAccount;
  recipient: AddressDomainInputState;
}

/** The send screen's state for a recipient on TON. */
export function useSimpleTransfer({ params, account, recipient }: SimpleTransferInput): SimpleTransferState {
  const navigation = useTypedNavigation();
  const network = useNetwork();
  const { isTestnet } = network;
  const { saveAddressFormat } = useAddressFormatsHistory();
  const [tonPrice, currency] = usePrice();
  // The form shows and edits commentString, while the draft and the confirmation get sentComment.
  // Keep the two apart: what is signed must come from the second.
  const [commentString, setComment, sentComment] = useComment(params.comment, recipient.target);
  // Made once, on the first render, so that the same object answers the caller for as long as the
  // screen lives. A callback that changes in params later isn't picked up.
  const [caller] = useState(() => callerAnswer(params.callback));
  // Nothing happens on mount. The effect only returns leave as its cleanup, which React runs when
  // the screen is unmounted.
  useEffect(() => caller.leave, [caller]);

  const knownWallets = useKnownWallets(isTestnet);
  const ownNuvelaAccounts = useOwnNuvelaAccounts();
  const targetAddressValid = parseFriendlyAddress(recipient.target);
  // Both maps below are looked up by this text, so its form, the testnet flag included, has to
  // match that of their keys.
  const friendly = targetAddressValid?.address.toString({ testOnly: isTestnet }) ?? '';
  const known = knownWallets.get(friendly);
  const nuvelaAccount = ownNuvelaAccounts.get(friendly);
  const nuvelaTarget = nuvelaAccount && nuvelaTargetOf(nuvelaAccount, network);

  const { asset, validAmount, isExact, amountState } = useAmount(params, account.address, nuvelaTarget);
  const jettonPayload = useJettonPayload(account.address, amountState.jetton?.master);
  const gaslessConfig = useGaslessConfig();
  const isGasless = useIsGasless(account.address, amountState.jetton?.master);

  // An undefined jettonPayload means that it is still awaited, yet the draft carries null for it.
  // That is harmless only because isWaiting keeps the button disabled until the payload is known.
  const draft: OrderDraft = {
    sender: account.address,
    testOnly: isTestnet,
    target: recipient.target,
    domain: recipient.domain,
    requireMemo: known?.requireMemo,
    asset,
    validAmount,
    isExact,
    commentString: sentComment,
    jettonPayload: jettonPayload ?? null,
    params: paramsFor(recipient.target, params),
  };
  const { order, estimation } = useOrder(draft, account, isGasless);
  const commentError = commentErrorOf(draft, nuvelaTarget);

  // Works throughout on the values of the render it was pressed in, so edits made while
  // checkTransfer waits don't change what is handed on. The tests after the wait ask for the
  // present state instead, and so have to stay behind it.
  const doSend = async () => {
    if (!order || !targetAddressValid || !(await checkTransfer(draft))) return;
    // A second tap finds the confirmation on top.
    if (!navigation.base.isFocused()) return;
    // A link may have switched the wallet under a question. The order would then spend another's whole balance.
    if (!currentOwner(account.isLedger)?.equals(account.address)) return;
    // Comes after all the tests, so an attempt that stops early leaves no trace in the history of
    // formats.
    saveAddressFormat(targetAddressValid.address, targetAddressValid.isBounceable);
    const callback = caller.forConfirmation();
    const { isDue, link } = params;
    if (order.type === 'ledger') {
      return navigation.replace('LedgerSignTransfer', { order, text: null, callback, isDue, link });
    }
    // The confirmation lies on top of this screen, so it has one screen more to close: a back of 1
    // becomes 2. An absent or zero back stays undefined.
    navigation.navigateTransfer({
      order,
      text: sentComment,
      callback,
      isDue,
      link,
      back: params.back ? params.back + 1 : undefined,
      useGasless: isGasless,
      isExact,
    });
  };

  // Only jettons have either.
  const isWaiting = asset?.type === 'jetton' && (gaslessConfig === undefined || jettonPayload === undefined);
  // The recipient is judged before the wallet: if both refuse, the text about the address is the
  // one shown.
  const refusalOf = () => {
    if (nuvelaAccount && !isOpenHere(nuvelaAccount, network)) return t('transfer.error.addressCantReceive');
    return account.isLedger && isBeyondLedger(draft) ? t('hardwareWallet.errors.unsupportedAsset') : undefined;
  };
  const refusal = refusalOf();
  // A refusal takes the place of the amount's own error, since both are shown in the same field.
  return {
    amountState: refusal ? { ...amountState, amountError: refusal } : amountState,
    targetAddressValid,
    known,
    hasPayload: !!draft.params.payload,
    commentString,
    setComment,
    commentError,
    estimation,
    estimationPrice: validAmount ? worthText(estimation, tonPrice, currency) : undefined,
    continueDisabled: !order || isWaiting || !!refusal || amountState.shouldChangeJetton || commentError !== undefined,
    continueLoading: isWaiting,
    doSend,
  };
}

/**
 * A missing memo is reported first. After that, a target with a memo of its own accepts no other
 * comment: with the memo "123", a signed comment of "12" gives an error that names "123".
 * Undefined means no objection, and continueDisabled tests for exactly that.
 */
function commentErrorOf(draft: OrderDraft, nuvelaTarget?: NuvelaAccountTarget) {
  if (lacksMemo(draft)) return t('transfer.error.memoRequired');
  const memo = nuvelaTarget?.memo;
  return memo && signedComment(draft) !== memo ? t('transfer.error.memoChange', { memo }) : undefined;
}
