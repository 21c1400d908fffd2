/*
 * Turns `JettonProductItem` into a card for a picker: a tap hands the hint to `onSelect` and opens
 * no transfer.
 */
import { memo } from 'react';
import type { JettonFull } from '@/sync/jettons/hintsFull';
import type { Address } from '@/ton/address';
import type { AssetViewType } from '@/ui/assets/assetViewType';
import { JettonProductItem } from './JettonProductItem';

interface AssetsListItemProps {
  hint: JettonFull;
  owner: Address;
  onSelect: (hint: JettonFull) => void;
  /** The master of the chosen jetton. */
  selected: Address | null;
  hideSelection?: boolean;
  isTestnet: boolean;
  jettonViewType: AssetViewType;
}

/** A jetton where the user picks an asset. */
export const AssetsListItem = memo(function AssetsItem(props: AssetsListItemProps) {
  const { hint, owner, onSelect, selected, hideSelection, isTestnet, jettonViewType } = props;
  // Compared as text with `jetton.address`, so both must be written in the same form, test flag
  // included. With nothing selected it is undefined and matches no jetton.
  const master = selected?.toString({ testOnly: isTestnet });
  return (
    <JettonProductItem
      card
      hint={hint}
      owner={owner}
      jettonViewType={jettonViewType}
      selectParams={{ onSelect, hideSelection, selectedFn: ({ jetton }) => jetton.address === master }}
    />
  );
});
