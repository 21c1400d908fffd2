/*
 * Turns a recipient, an amount and a comment into a Solana order, with the state the send screen
 * shows around it. The chosen mint decides which balance and decimals are read; with the decimals
 * the typed amount is parsed, and from that the order is built anew on each render. The error text
 * and the continue button follow from the same values. On sending, the order is checked once more
 * before the confirmation opens, and only the checked one goes on.
 */
import { useState } from 'react';
import { getCurrentAddress, type WalletAccount } from '@/core/appState/appState';
import { solanaAddressFromPublicKey } from '@/core/appState/solanaAddress';
import { parseAmount } from '@/core/money/amounts';
import { useNetwork } from '@/core/network';
import { t } from '@/i18n/t';
import type { SelectedAsset } from '@/navigation/params/products';
import type { SolanaSimpleTransferParams } from '@/navigation/params/transfer';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { isSolanaAddress } from '@/solana/address';
import { SIGNATURE_FEE, type SolanaOrder } from '@/solana/order';
import { isOpenHere } from '@/sync/card/directDeposit';
import { usdcMint } from '@/sync/jettons/solanaTokens';
import { useOwnNuvelaAccounts } from '@/sync/parties/ownNuvelaAccounts';
import { useTokenBalance } from '@/sync/solana/accountHoldings';
import { isSolanaImitation, useTokenDisplay } from '@/sync/solana/tokenDisplay';
import { useSolanaAccount } from '@/sync/solana/useSolanaAccount';
import { useSolanaToken } from '@/sync/solana/useSolanaTokens';
import { amountToInput } from '@/ui/format/inputAmount';
import { useComment } from '../../compose/data/useComment';
import type { SendState } from '../../data/sendState';
import { needsOtherToken } from './needsOtherToken';
import { orderToConfirm } from './orderToConfirm';

const NOTHING = 0n;

interface SolanaSimpleTransferInput {
  params: SolanaSimpleTransferParams;
  account: Pick<WalletAccount, 'address' | 'publicKey'>;
  /** Any text. Nothing is asked until it is a Solana address. */
  target: string;
}

/** The send screen's state for a recipient on Solana. */
export function useSolanaSimpleTransfer({ params, account, target }: SolanaSimpleTransferInput): SendState {
  const navigation = useTypedNavigation();
  const network = useNetwork();
  // Null stands for SOL itself. The parameters set only the first value, and afterwards the asset
  // picker and the offer to change the token move it.
  const [mint, setMint] = useState(params.token || null);
  const [amount, setAmount] = useState(() => (params.amount ? amountToInput(BigInt(params.amount)) : ''));
  const [commentString, setComment, sentComment] = useComment(params.comment, target);

  const hasTarget = isSolanaAddress(target);
  // No sender is derived before the target is a Solana address. The hooks below are called all the
  // same, as React needs the same hooks on every render.
  const sender = hasTarget ? solanaAddressFromPublicKey(account.publicKey) : '';
  const lamports = useSolanaAccount(sender)?.balance;
  const picture = useSolanaToken(sender, mint)?.logoURI;
  const tokens = useTokenBalance(sender, mint);
  const { symbol, decimals } = useTokenDisplay(sender, mint);
  const held = mint ? tokens : lamports;
  // Base units can't be shown or compared without decimals, so the balance counts as unread until
  // both are known.
  const balance = decimals === undefined ? undefined : held;

  const cardAccount = useOwnNuvelaAccounts().get(target);
  // One of the user's own card accounts that isn't open on this network. It gives no currency
  // below, so no change of token is worked out from it.
  const isClosed = !!cardAccount && !isOpenHere(cardAccount, network);
  const cardCurrency = isClosed ? undefined : cardAccount?.cryptoCurrency;
  const nuvelaTargetSymbol = cardCurrency?.ticker;
  const shouldChangeToken = needsOtherToken(cardCurrency, mint, symbol);

  // Null while the decimals are unknown or when the text is no amount. A value of 0n is falsy too,
  // so it makes no order, though it isn't reported as invalid.
  const validAmount = decimals === undefined ? null : parseAmount(amount, decimals);
  // These belong to the recipient that the parameters named. Once another target is typed they are
  // dropped, or its payment would carry a reference meant for somebody else.
  const { reference, app, isTokenAccount } = target === params.target ? params : {};
  const order: SolanaOrder | null =
    hasTarget && validAmount && decimals !== undefined
      ? {
          type: 'solana',
          target,
          token: mint ? { mint, decimals } : null,
          amount: validAmount,
          comment: sentComment,
          reference,
          app,
          isTokenAccount,
        }
      : null;

  // The first case that applies wins: a recipient that can't receive matters more than a wrong
  // token, and both show before anything is typed. An amount equal to the balance passes.
  const amountErrorOf = () => {
    if (isClosed) return t('transfer.error.addressCantReceive');
    if (shouldChangeToken) return t('transfer.error.jettonChange', { symbol: nuvelaTargetSymbol ?? '' });
    if (amount === '' || decimals === undefined) return undefined;
    if (validAmount === null) return t('transfer.error.invalidAmount');
    return balance !== undefined && validAmount > balance ? t('transfer.error.notEnoughCoins') : undefined;
  };

  // Fees are paid in SOL, so a token can go out whole, while SOL keeps back the fee for one
  // signature. If that fee were 5000 lamports and the balance 3000, the difference of -2000 would
  // be entered as 0.
  const onAddAll = () => {
    if (balance === undefined || decimals === undefined) return;
    const free = mint ? balance : balance - SIGNATURE_FEE;
    setAmount(amountToInput(free > NOTHING ? free : NOTHING, decimals));
  };

  // Does nothing without an order or a balance. The check is awaited, so the screen and the wallet
  // are looked at again after it, and not before.
  const doSend = async () => {
    const { callback, validUntil, isDue, link } = params;
    if (!order || balance === undefined) return;
    const checked = await orderToConfirm(order, { sender, network, balance, isExact: !!isDue });
    // A second tap finds the confirmation on top, and a link may have switched the wallet meanwhile.
    if (!checked || !navigation.base.isFocused() || !getCurrentAddress().address.equals(account.address)) return;
    // What the check returned is handed over, not the order as it was built above.
    navigation.navigateSolanaTransfer({ type: 'order', order: checked, callback, validUntil, isDue, link });
  };

  const selectedAsset: SelectedAsset = mint ? { type: 'solana-token', address: mint } : { type: 'solana' };
  return {
    amountState: {
      isFixed: !!params.isDue,
      amount,
      setAmount,
      amountError: amountErrorOf(),
      balance,
      onAddAll,
      selectedAsset,
      // Whatever isn't a Solana token, an empty choice included, selects SOL.
      onAssetSelected: (asset) => setMint(asset?.type === 'solana-token' ? asset.address : null),
      symbol,
      decimals: decimals ?? 9,
      logoURI: picture ?? undefined,
      isSCAM: isSolanaImitation(mint ?? undefined, symbol),
      shouldChangeJetton: shouldChangeToken,
      nuvelaTargetSymbol,
      // A card currency without a contract of its own falls back to the network's USDC.
      onChangeJetton: () => setMint(cardCurrency?.tokenContract || usdcMint(network)),
    },
    commentString,
    setComment,
    continueDisabled: !order || balance === undefined || isClosed || shouldChangeToken,
    continueLoading: hasTarget && balance === undefined,
    doSend,
  };
}
