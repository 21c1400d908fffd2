/*
 * Draws the row of one extra currency, both where holdings are listed and where an asset is
 * picked. `selectParams` decides which: without them the amount stands at the end and a tap opens
 * a transfer, with them a selection mark takes that place and `onSelect` gets the tap.
 */
import { memo } from 'react';
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { type ExtraCurrencyHints, heldAmount } from '@/sync/jettons/hintsFull';
import { AmountLine } from '@/ui/assets/AmountLine';
import { AssetRow } from '@/ui/assets/AssetRow';
import { AssetViewType } from '@/ui/assets/assetViewType';
import { ItemDivider } from '@/ui/components/ItemDivider';
import { Press } from '@/ui/components/Press';
import { SelectionMark } from '@/ui/components/SelectionMark';
import { WImage } from '@/ui/components/WImage';
import { useTheme } from '@/ui/theme/ThemeProvider';
import type { SelectParams } from '../../data/selectParams';

type ExtraCurrency = ExtraCurrencyHints[number];

interface ExtraCurrencyProductItemProps {
  currency: ExtraCurrency;
  jettonViewType?: AssetViewType;
  selectParams?: SelectParams<ExtraCurrency>;
  /** The wallet is a hardware wallet. */
  ledger?: boolean;
  /** Stands alone. */
  card?: boolean;
  last?: boolean;
  /** Of the row's surface. */
  itemStyle?: StyleProp<ViewStyle>;
}

export const ExtraCurrencyProductItem = memo(function ExtraCurrencyItem(props: ExtraCurrencyProductItemProps) {
  const { currency, jettonViewType, selectParams, ledger, card, last, itemStyle } = props;
  const { amount, preview } = currency;
  const theme = useTheme();
  const { navigateSimpleTransfer } = useTypedNavigation();
  // With `forceBalance` the row looks as it does outside a picker, yet `press` still hands the
  // currency to `onSelect` if there is one.
  const isPicked = !!selectParams && !selectParams.forceBalance;
  // Without `selectedFn` this is false rather than undefined, so the radio reads as unchecked.
  const isSelected = !!selectParams?.selectedFn?.(currency);

  // A handler takes precedence over the transfer. Params without `onSelect` leave the tap to the
  // transfer.
  const press = () => {
    if (selectParams?.onSelect) return selectParams.onSelect(currency);
    // An extra currency is told by its id, where a jetton needs the addresses of its master and
    // its wallet.
    const asset = { type: 'extraCurrency', id: preview.id } as const;
    navigateSimpleTransfer(
      { amount: null, target: null, comment: null, asset, stateInit: null, callback: null },
      { ledger },
    );
  };
  // Made once for two places: under the name in the `Transfer` view, and at the end where the row
  // isn't picked. A picked row in another view shows no amount.
  const balance = (
    <AmountLine
      value={heldAmount(amount)}
      decimals={preview.decimals}
      symbol={preview.symbol}
      theme={theme}
      forcePrecision
    />
  );

  // The role and `checked` must change together. With `hideSelection` the row is a plain button
  // with no checked state, and its end stays empty, since no mark is drawn there.
  return (
    <Press
      role={isPicked && !selectParams.hideSelection ? 'radio' : 'button'}
      checked={isPicked && !selectParams.hideSelection ? isSelected : undefined}
      onPress={press}
      style={styles.card}
    >
      <AssetRow
        theme={theme}
        icon={
          <WImage
            src={preview.image}
            width={46}
            height={46}
            borderRadius={23}
            style={{ backgroundColor: theme.divider }}
          />
        }
        name={preview.symbol}
        subtitle={jettonViewType === AssetViewType.Transfer ? balance : null}
        end={
          isPicked ? (
            selectParams.hideSelection ? null : (
              <SelectionMark selected={isSelected} />
            )
          ) : (
            <View style={styles.balance}>{balance}</View>
          )
        }
        style={itemStyle}
      />
      {card || last ? null : <ItemDivider marginHorizontal={36} marginVertical={0} />}
    </Press>
  );
});

const styles = StyleSheet.create({
  card: { borderRadius: 20, overflow: 'hidden', maxHeight: 102 },
  balance: { flexShrink: 1 },
});
