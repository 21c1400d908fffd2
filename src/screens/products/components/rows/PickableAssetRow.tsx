/*
 * Draws one line of an asset picker and picks the component by the item's type: the two native
 * coins share CoinRow below, the other kinds go to rows of their own. The choice made earlier
 * arrives in params, and each case compares it with the item in the terms of that type, by address
 * or by id. A tap doesn't depend on that comparison: it hands the whole item to onChoose, and the
 * caller decides what follows.
 */
import { memo } from 'react';
import { StyleSheet, View } from 'react-native';
import { useNetwork } from '@/core/network';
import type { AssetsParams } from '@/navigation/params/products';
import { useAccountLite } from '@/sync/chain/accountLite';
import { useSolanaAccount } from '@/sync/solana/useSolanaAccount';
import { type Address, parseAddress } from '@/ton/address';
import { AmountLine } from '@/ui/assets/AmountLine';
import { AssetRow } from '@/ui/assets/AssetRow';
import { AssetViewType } from '@/ui/assets/assetViewType';
import { VerifiedBadge } from '@/ui/assets/VerifiedBadge';
import { Press } from '@/ui/components/Press';
import { SelectionMark } from '@/ui/components/SelectionMark';
import { WImage } from '@/ui/components/WImage';
import { NATIVE_DISPLAY_SYMBOL } from '@/ui/format/currency';
import { coins } from '@/ui/logos/coins';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { NuvelaAccountItem, NuvelaItemContentType } from '../../../card/accounts/components/NuvelaAccountItem';
import type { PickableAsset } from '../../data/pickableAssets';
import { AssetsListItem } from './AssetsListItem';
import { ExtraCurrencyProductItem } from './ExtraCurrencyProductItem';
import { SolanaTokenProduct } from './SolanaTokenProduct';

interface PickableAssetRowProps {
  item: PickableAsset;
  owner: Address;
  solanaAddress: string;
  params: AssetsParams;
  onChoose: (item: PickableAsset) => void;
}

/**
 * memo compares props by identity, so a redraw is spared only while item, owner, params and
 * onChoose stay the same from one drawing of the parent to the next.
 */
export const PickableAssetRow = memo(function PickableAssetRow(props: PickableAssetRowProps) {
  const { item, owner, solanaAddress, params, onChoose } = props;
  const { selectedAsset: selected, viewType = AssetViewType.Default } = params;
  const theme = useTheme();
  const { isTestnet } = useNetwork();
  // An explicit hideSelection wins, even false, because ?? passes over only null and undefined.
  // Without one, ticks show if either callback waits for the choice; with neither, this is true.
  const hideSelection = params.hideSelection ?? !(params.simpleTransferAssetCallback || params.assetCallback);
  const onSelect = () => onChoose(item);
  const coin = { owner, solanaAddress, viewType, onSelect };

  switch (item.type) {
    case 'ton': {
      // No earlier choice counts as TON, in line with chooseAsset, where TON is the undefined
      // asset. A selected address ticks this row only if it is the owner's own; the address of
      // another account leaves it unticked.
      const isSelected = !selected || (selected.type === 'address' && selected.address.equals(owner));
      return <CoinRow {...coin} isSelected={hideSelection ? undefined : isSelected} />;
    }
    case 'nuvela': {
      const isSelected =
        selected?.type === 'address' && !!parseAddress(item.account.address ?? '')?.equals(selected.address);
      return (
        <NuvelaAccountItem
          owner={owner}
          account={item.account}
          content={{ type: NuvelaItemContentType.SELECT, isSelected }}
          hideCardsIfEmpty
          onOpen={onSelect}
        />
      );
    }
    case 'sol':
      return <CoinRow {...coin} isSolana isSelected={hideSelection ? undefined : selected?.type === 'solana'} />;
    case 'solana-token':
      return (
        <SolanaTokenProduct
          theme={theme}
          token={item.token}
          address={solanaAddress}
          viewType={viewType}
          onSelect={onSelect}
          isSelected={selected?.type === 'solana-token' && selected.address === item.token.address}
        />
      );
    case 'extraCurrency': {
      // Worked out here once, so selectedFn below can ignore the record it is given.
      const isSelected = selected?.type === 'extraCurrency' && selected.id === item.currency.preview.id;
      return (
        <ExtraCurrencyProductItem
          card
          currency={item.currency}
          jettonViewType={viewType}
          selectParams={{ onSelect, hideSelection, selectedFn: () => isSelected }}
        />
      );
    }
    case 'jetton': {
      // The row takes its selection as a master address. If the chosen wallet's text equals the
      // hint's, the hint's own master is passed; otherwise the chosen master, or null when the
      // selection isn't a jetton. The match is between texts, so the wallet has to be written with
      // the network's testOnly flag.
      const chosen = selected?.type === 'jetton' ? selected : undefined;
      // A jetton's own screen names it by its wallet alone.
      const isByWallet = chosen?.wallet?.toString({ testOnly: isTestnet }) === item.hint.walletAddress.address;
      return (
        <AssetsListItem
          hint={item.hint}
          owner={owner}
          onSelect={onSelect}
          selected={isByWallet ? parseAddress(item.hint.jetton.address) : (chosen?.master ?? null)}
          hideSelection={hideSelection}
          isTestnet={isTestnet}
          jettonViewType={viewType}
        />
      );
    }
  }
});

interface CoinRowProps extends Pick<PickableAssetRowProps, 'owner' | 'solanaAddress'> {
  isSolana?: boolean;
  viewType: AssetViewType;
  /** Absent where the row has no tick. */
  isSelected?: boolean;
  onSelect: () => void;
}

/**
 * Both account hooks run for either coin, since React needs the same hooks in the same order at
 * each drawing. isSolana only decides which result is read.
 */
function CoinRow({ owner, solanaAddress, isSolana, viewType, isSelected, onSelect }: CoinRowProps) {
  const theme = useTheme();
  const ton = useAccountLite(owner);
  const solana = useSolanaAccount(isSolana ? solanaAddress : '');
  const balance = (isSolana ? solana : ton)?.balance;
  const name = isSolana ? 'SOL' : NATIVE_DISPLAY_SYMBOL;
  // An undefined isSelected and a false one differ: undefined makes a plain button with no mark,
  // while false makes an unchecked radio with an empty mark. Testing for falsiness here would take
  // the mark from the unpicked rows.
  return (
    <Press role={isSelected === undefined ? 'button' : 'radio'} checked={isSelected} onPress={onSelect}>
      <AssetRow
        theme={theme}
        icon={
          <View>
            <WImage requireSource={isSolana ? coins.sol : coins.reza} width={46} height={46} borderRadius={23} />
            <VerifiedBadge size={20} offset={4} theme={theme} />
          </View>
        }
        name={name}
        subtitle={
          viewType === AssetViewType.Receive ? null : (
            <AmountLine value={balance} symbol={name} theme={theme} forcePrecision />
          )
        }
        end={isSelected === undefined ? null : <SelectionMark selected={isSelected} />}
        style={styles.card}
      />
    </Press>
  );
}

const styles = StyleSheet.create({ card: { borderRadius: 20 } });
