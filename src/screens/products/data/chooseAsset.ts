/*
 * Carries a picked asset to its destination: a waiting callback if there is one, otherwise a
 * transfer screen. Card accounts are dealt with first, as they are sent to by address; the other
 * kinds pass through selectionOf, which puts them in the form that navigation understands.
 * Callbacks run through handBack, so the caller controls when they are told.
 */
import type { AssetsParams, SelectedAsset } from '@/navigation/params/products';
import type { TransferAsset } from '@/navigation/params/transfer';
import type { TypedNavigation } from '@/navigation/typedNavigation';
import { parseAddress } from '@/ton/address';
import { getAccountName } from '@/ui/format/getAccountName';
import type { PickableAsset } from './pickableAssets';

/** Undefined for TON, and null for a jetton whose addresses can't be read. */
function selectionOf(
  item: Exclude<PickableAsset, { type: 'nuvela' }>,
): TransferAsset | SelectedAsset | undefined | null {
  switch (item.type) {
    case 'ton':
      return undefined;
    case 'extraCurrency':
      return { type: 'extraCurrency', id: item.currency.preview.id };
    case 'jetton': {
      const master = parseAddress(item.hint.jetton.address);
      const wallet = parseAddress(item.hint.walletAddress.address);
      // Both addresses have to be readable; if either parse gives null, the whole expression is
      // null and chooseAsset stops.
      return master && wallet && { type: 'jetton', master, wallet };
    }
    case 'sol':
      return { type: 'solana' };
    case 'solana-token':
      return item.token.address ? { type: 'solana-token', address: item.token.address } : { type: 'solana' };
  }
}

/** Hands the choice to the screen that asked. If none did, it opens the send screen. */
export function chooseAsset(
  item: PickableAsset,
  { simpleTransferAssetCallback, assetCallback, target, isLedger }: AssetsParams,
  navigation: TypedNavigation,
  handBack: (tell: () => void) => void,
): void {
  const asLedger = { ledger: isLedger, replace: isLedger };
  if (item.type === 'nuvela') {
    const { account } = item;
    const { address, type, accountIndex, name } = account;
    // An account without an address can't receive a transfer, so the tap does nothing.
    if (!address) return;
    const content = { icon: null, name: getAccountName(type, accountIndex, name) };
    if (assetCallback) handBack(() => assetCallback({ address, content, nuvela: account }));
    else navigation.navigateSimpleTransfer({ target: address }, asLedger);
    return;
  }
  const asset = selectionOf(item);
  // The check must be for null exactly. TON is undefined here, and a test for falsiness would make
  // it impossible to pick.
  if (asset === null) return;
  // This callback comes first and wins if both are set.
  if (simpleTransferAssetCallback) {
    handBack(() => simpleTransferAssetCallback(asset));
  } else if (assetCallback) {
    // Only a jetton has a master and content to pass on. For TON this is null, and null is what
    // the callback gets.
    const jetton = item.type === 'jetton' ? item.hint.jetton : null;
    handBack(() =>
      assetCallback(jetton && { address: jetton.address, content: { icon: jetton.image, name: jetton.name } }),
    );
  } else if (asset?.type === 'solana' || asset?.type === 'solana-token') {
    navigation.navigateSolanaSimpleTransfer({
      target,
      token: asset.type === 'solana-token' ? asset.address : undefined,
    });
  } else {
    // Reached by TON, extra currencies and jettons, with TON as the undefined asset.
    navigation.navigateSimpleTransfer({ target, asset }, asLedger);
  }
}
