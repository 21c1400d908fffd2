/*
 * Draws the finished row of a jetton, with its name, marks, amount and worth, inside a
 * `JettonFrame` that handles taps and swipes. `selectParams`, `rightAction` and `jettonViewType`
 * together decide what stands under the name and at the end. `JettonProductItem` passes the
 * currency in and wraps this row in `Suspense`, so a hook here may suspend and the placeholder
 * shows meanwhile.
 */
import { StyleSheet, Text, View } from 'react-native';
import { useNetwork } from '@/core/network';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { heldAmount } from '@/sync/jettons/hintsFull';
import { getSpecialJetton, useVerifyJetton } from '@/sync/jettons/known';
import { mapJettonFullToMasterState } from '@/sync/jettons/masterState';
import { useIsGasless } from '@/sync/transfers/useIsGasless';
import { type Address, parseAddress } from '@/ton/address';
import { AmountLine, SHORT_NUMBER } from '@/ui/assets/AmountLine';
import { AssetRow } from '@/ui/assets/AssetRow';
import { AssetViewType } from '@/ui/assets/assetViewType';
import { JettonIcon } from '@/ui/assets/JettonIcon';
import { jettonFiat } from '@/ui/assets/jettonFiat';
import { ScamLabel } from '@/ui/assets/ScamLabel';
import { ItemDivider } from '@/ui/components/ItemDivider';
import { PerfText } from '@/ui/components/PerfText';
import { SelectionMark } from '@/ui/components/SelectionMark';
import { fiatValueText } from '@/ui/format/fiat';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';
import { GaslessInfoButton } from './GaslessInfoButton';
import { JettonFrame, type JettonProductItemProps } from './JettonFrame';

interface JettonRowProps extends JettonProductItemProps {
  /** The code of the currency in which the user reads values. */
  currency: string;
}

/**
 * `currency` is taken out first, so `item` is just what `JettonFrame` expects.
 */
export function JettonRow({ currency, ...item }: JettonRowProps) {
  const { hint, owner, jettonViewType = AssetViewType.Default, selectParams, ledger, rightAction } = item;
  const { jetton, walletAddress } = hint;
  const theme = useTheme();
  const { isTestnet } = useNetwork();
  const { navigateSimpleTransfer } = useTypedNavigation();

  const { symbol, decimals } = jetton;
  // The network's special jetton reads USDT whatever its record says. The check below gets this
  // name too, not the one from the record.
  const name = jetton.address === getSpecialJetton(isTestnet) ? 'USDT' : jetton.name;
  const { isSCAM } = useVerifyJetton({ ticker: symbol, name, master: jetton.address });
  const balance = heldAmount(hint.balance);
  // Needs the verdict from the check above, so the order of the two matters. `price` is for one
  // jetton and `worth` for the whole balance, and either may be null.
  const { price, worth } = jettonFiat({ balance, decimals, prices: hint.price?.prices }, currency, isSCAM);
  const worthText = shown(worth, currency);
  // Only a text longer than `SHORT_NUMBER` gets `PerfText` and shrinks to fit. One of exactly that
  // length is still a plain `Text` in its full size.
  const isLong = worthText.length > SHORT_NUMBER;
  const Worth = isLong ? PerfText : Text;
  const secondary = [Typography.regular15_20, { color: theme.textSecondary }];

  // `onSelect` comes first and gets the hint as it is. Otherwise both addresses must parse, and if
  // either doesn't, the tap does nothing.
  const press = () => {
    if (selectParams?.onSelect) return selectParams.onSelect(hint);
    const master = parseAddress(jetton.address);
    const wallet = parseAddress(walletAddress.address);
    if (!master || !wallet) return;
    const asset = { type: 'jetton', master, wallet } as const;
    navigateSimpleTransfer({ amount: null, comment: null, stateInit: null, callback: null, asset }, { ledger });
  };

  const amount = <AmountLine value={balance} decimals={decimals} symbol={symbol} theme={theme} forcePrecision />;
  // A row that can be swiped never counts as picked, and neither does one with `forceBalance`. The
  // savings list sets that, so its jettons show amount and worth at the end and are announced as
  // buttons.
  const isPicked = !rightAction && !!selectParams && !selectParams.forceBalance;
  // Kept apart from `isPicked`: with `hideSelection` the row has no mark, but its end stays empty
  // and the balance doesn't come back.
  const hasTick = isPicked && !selectParams.hideSelection;
  const isSelected = hasTick && !!selectParams.selectedFn?.(hint);

  // The divider is outside the frame, so it stays in place when the row is swiped and isn't part
  // of what is pressed.
  return (
    <>
      <JettonFrame
        item={item}
        role={hasTick ? 'radio' : 'button'}
        checked={hasTick ? isSelected : undefined}
        onPress={press}
      >
        <AssetRow
          theme={theme}
          icon={<JettonIcon size={46} jetton={mapJettonFullToMasterState(hint)} theme={theme} isTestnet={isTestnet} />}
          name={name}
          marks={
            rightAction ? (
              <GaslessMark owner={owner} master={jetton.address} />
            ) : isSCAM && isPicked && jettonViewType !== AssetViewType.Default ? (
              // Without the line that home has, an imitation would read like the real thing.
              <ScamLabel style={styles.scam} />
            ) : null
          }
          subtitle={
            jettonViewType === AssetViewType.Transfer ? (
              amount
            ) : jettonViewType === AssetViewType.Default ? (
              <HomeLine description={item.description} isScam={isSCAM} price={shown(price, currency)} />
            ) : null
          }
          end={
            isPicked ? (
              hasTick && <SelectionMark selected={isSelected} />
            ) : (
              <View style={styles.balance}>
                {amount}
                {worthText ? (
                  <Worth numberOfLines={1} adjustsFontSizeToFit={isLong} style={[secondary, styles.worth]}>
                    {worthText}
                  </Worth>
                ) : null}
              </View>
            )
          }
          style={item.itemStyle}
        />
      </JettonFrame>
      {item.last || item.card ? null : <ItemDivider marginVertical={0} />}
    </>
  );
}

/** Empty for what is nothing, or not known. */
const shown = (value: bigint | null, currency: string) => (value ? fiatValueText(value, currency) : '');

interface HomeLineProps extends Pick<JettonProductItemProps, 'description'> {
  isScam: boolean;
  price: string;
}

/** What stands under the name at home. */
function HomeLine({ description, isScam, price }: HomeLineProps) {
  // The first that isn't empty wins: the description, then the warning, then the price. A scam
  // with a description therefore shows the description in the secondary colour, and without one a
  // red SCAM. With none of the three there is no line at all, rather than an empty one.
  const theme = useTheme();
  const isWarning = !description && isScam;
  const text = description || (isScam ? 'SCAM' : price);
  if (!text) return null;
  return (
    <Text
      numberOfLines={1}
      style={[Typography.regular15_20, { color: isWarning ? theme.accentRed : theme.textSecondary }]}
    >
      {text}
    </Text>
  );
}

/**
 * A component of its own because a hook can't be called under a condition. This way the question
 * is asked only for rows with a `rightAction`, the ones that draw it.
 */
function GaslessMark({ owner, master }: { owner: Address; master: string }) {
  return useIsGasless(owner, parseAddress(master)) ? <GaslessInfoButton /> : null;
}

/**
 * `flexShrink` lets the amounts give way to the name, and `maxWidth` gives a long worth the bound
 * that it shrinks to.
 */
const styles = StyleSheet.create({
  scam: { marginLeft: 6 },
  balance: { flexShrink: 1, alignItems: 'flex-end' },
  worth: { maxWidth: '100%' },
});
