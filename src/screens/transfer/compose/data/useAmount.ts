/*
 * Holds the chosen asset and the amount text of a transfer and derives the rest from them on each
 * render: the parsed amount, the error, the price and whether the amount is exact. Asset and text
 * start from the route. An account of the card service as recipient may demand another asset,
 * which shows as an error along with a way to switch.
 */
import { useState } from 'react';
import { parseAmount } from '@/core/money/amounts';
import { useNetwork } from '@/core/network';
import { t } from '@/i18n/t';
import type { SelectedAsset } from '@/navigation/params/products';
import type { SimpleTransferParams, TransferAsset } from '@/navigation/params/transfer';
import { getJettonHint } from '@/sync/jettons/hints';
import { usePrice } from '@/sync/prices/prices';
import { type Address, parseAddress } from '@/ton/address';
import { NATIVE_DISPLAY_SYMBOL } from '@/ui/format/currency';
import { worthText } from '@/ui/format/fiat';
import { amountToInput } from '@/ui/format/inputAmount';
import type { NuvelaAccountTarget } from '../../data/nuvelaTargets';
import type { AmountState } from '../../data/sendState';
import { amountErrorOf, initialAmountText } from './amount';
import { type SentAsset, toTransferAsset, useIsListed, useSentAsset } from './sentAsset';

export interface TonAmountState extends AmountState {
  selectedAsset: TransferAsset | null;
}

/** What is sent, and how much of it. */
export function useAmount(params: SimpleTransferParams, owner: Address, nuvelaTarget?: NuvelaAccountTarget) {
  const { isTestnet } = useNetwork();
  const [tonPrice, currency] = usePrice();
  const [selectedAsset, setSelectedAsset] = useState(params.asset ?? null);
  const asset = useSentAsset(selectedAsset, owner);
  const isListed = useIsListed(selectedAsset, owner);

  // Until the user has a say, the text is the route's, which may have to wait for the asset's decimals.
  const [typed, setTyped] = useState<string | null>(null);
  const routeText = initialAmountText(params, asset?.decimals);
  const amount = typed ?? routeText;
  // The update gets the text on display, so the first edit starts from the route's text. From then
  // on `typed` is set and the route has no more say.
  const setAmount: AmountState['setAmount'] = (update) => setTyped((previous) => update(previous ?? routeText));

  const onAssetSelected = (chosen?: SelectedAsset) => {
    // Pins the text as it stands. Otherwise the route's amount would be worked out anew with the
    // decimals of the next asset and could change under the user.
    setAmount((text) => text);
    setSelectedAsset(toTransferAsset(chosen));
  };
  const onChangeJetton = () => {
    if (nuvelaTarget && takesCoins(nuvelaTarget)) return onAssetSelected();
    const hint = getJettonHint({ owner, master: nuvelaTarget?.jettonMaster, isTestnet });
    // A hint that isn't there or can't be read leaves the choice as it is: a token is chosen here
    // only with both its master and its wallet.
    const wallet = parseAddress(hint?.walletAddress.address ?? '');
    const master = parseAddress(hint?.jetton.address ?? '');
    if (wallet && master) onAssetSelected({ type: 'jetton', master, wallet });
  };

  const nuvelaTargetSymbol = nuvelaTarget && takesCoins(nuvelaTarget) ? NATIVE_DISPLAY_SYMBOL : nuvelaTarget?.symbol;
  const shouldChangeJetton = !!nuvelaTarget && !!asset && needsOtherAsset(nuvelaTarget, asset);
  const errorOf = () => {
    // An asset that isn't found is an error only after the owner's list has been read; until then
    // it may still turn up.
    if (!asset) return isListed ? t('transfer.wrongJettonMessage') : undefined;
    if (shouldChangeJetton) return t('transfer.error.jettonChange', { symbol: nuvelaTargetSymbol ?? '' });
    return amountErrorOf(amount, asset);
  };

  const validAmount = asset && parseAmount(amount, asset.decimals);
  const amountState: TonAmountState = {
    isFixed: !!params.isDue,
    amount,
    setAmount,
    amountError: errorOf(),
    priceText: asset?.type === 'ton' ? worthText(validAmount, tonPrice, currency) : undefined,
    balance: asset?.balance,
    onAddAll: () => {
      if (asset?.balance !== undefined) setTyped(amountToInput(asset.balance, asset.decimals));
    },
    selectedAsset,
    onAssetSelected,
    symbol: asset?.symbol,
    decimals: asset?.decimals ?? 9,
    logoURI: asset?.type === 'extraCurrency' ? asset.image : undefined,
    jetton: asset?.type === 'jetton' ? asset.jetton : null,
    isSCAM: asset?.type === 'jetton' && asset.isSCAM,
    shouldChangeJetton,
    nuvelaTargetSymbol,
    onChangeJetton,
  };
  // A due amount is exact throughout, a bill's only until the user edits it or picks an asset,
  // since both set `typed`.
  const isExact = !!params.isDue || (!!params.isBill && typed === null);
  return { asset, validAmount, isExact, amountState };
}

/** "TON" is the card service's name for the coin. */
const takesCoins = ({ jettonMaster, symbol }: NuvelaAccountTarget) => !jettonMaster && symbol === 'TON';

/** An account of the card service takes one asset only. */
function needsOtherAsset(target: NuvelaAccountTarget, asset: SentAsset): boolean {
  // An account with neither a master nor the symbol TON gives nothing to compare with, so it lets
  // any asset pass.
  if (!target.jettonMaster) return takesCoins(target) && asset.type !== 'ton';
  return asset.type !== 'jetton' || !parseAddress(target.jettonMaster)?.equals(asset.jetton.master);
}
