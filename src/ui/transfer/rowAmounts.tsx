/*
 * Shows what a transfer moved: a signed amount with its symbol and a possible scam warning, a note
 * instead of it, its worth, or a line for each known extra currency. `ExtraCurrencyLines` looks up
 * symbol and decimals by owner and hands them to `RowAmount`, which lets `valueText` split the
 * number into a whole part and a smaller fraction. The shared styles decide which part of a line
 * gives way first.
 */
import { StyleSheet, Text, View } from 'react-native';
import { useExtraCurrencyMap } from '@/sync/jettons/useExtraCurrencyMap';
import type { Address } from '@/ton/address';
import type { ExtraCurrency } from '@/ton/tlb/currency';
import { SHORT_NUMBER } from '../assets/AmountLine';
import { PerfText } from '../components/PerfText';
import { isolateSuffix } from '../format/isolate';
import { PriceComponent } from '../format/PriceComponent';
import { type ValueTextParams, valueText } from '../format/valueText';
import { useTheme } from '../theme/ThemeProvider';
import { Typography } from '../theme/typography';

// The lines at the right of a transfer's row.

type Sign = '+' | '-';

/**
 * What it inherits goes to `valueText` untouched; the fields below concern only the look of the
 * line.
 */
interface RowAmountProps extends ValueTextParams {
  /** None for what hasn't moved. */
  sign?: Sign;
  /**
   * When null, undefined or empty, the number stands alone.
   */
  symbol: string | null | undefined;
  isScam?: boolean;
  /**
   * For the number and the symbol. It is ignored for a scam token, which keeps the primary text
   * colour.
   */
  color?: string;
}

/** Where room is short the symbol is cut, then the digits are drawn smaller. The warning always stays. */
export function RowAmount({ sign, symbol, isScam, color, ...amount }: RowAmountProps) {
  const theme = useTheme();
  // Green says that money came.
  const text = [Typography.semiBold17_24, { color: (!isScam && color) || theme.textPrimary }];
  // The sign isn't counted. A whole part of 5 characters and a fraction of 3 make 8, and the
  // number is long only if that exceeds `SHORT_NUMBER`. A short one keeps its size, except before
  // a warning, where the narrower width may be too little even for it.
  const [whole, fraction] = valueText(amount);
  const isLong = whole.length + fraction.length > SHORT_NUMBER;
  return (
    <View style={styles.line}>
      <PerfText
        numberOfLines={1}
        adjustsFontSizeToFit={isLong || isScam}
        style={[text, styles.digits, isScam && styles.beforeWarning]}
      >
        {(sign ?? '') + whole}
        {fraction ? <Text style={styles.small}>{fraction}</Text> : null}
      </PerfText>
      {symbol ? (
        <Text numberOfLines={1} style={[text, styles.small, styles.symbol]}>
          {isolateSuffix('', `\u00a0${symbol}`)[1]}
        </Text>
      ) : null}
      {isScam ? (
        <Text style={[text, styles.small, styles.digits]}>
          {'\u00a0•\u00a0'}
          <Text style={{ color: theme.accentRed }}>SCAM</Text>
        </Text>
      ) : null}
    </View>
  );
}

/** A text in place of the amount. */
export const RowNote = ({ text, color }: { text: string; color: string }) => (
  <Text numberOfLines={1} style={[Typography.semiBold17_24, { color }]}>
    {text}
  </Text>
);

/** What so many nanotons are worth. */
export function RowWorth({ sign, amount }: { sign: Sign; amount: bigint }) {
  const theme = useTheme();
  return (
    <PriceComponent
      amount={amount}
      prefix={sign}
      theme={theme}
      style={styles.worth}
      textStyle={[Typography.regular15_20, { color: theme.textSecondary }]}
    />
  );
}

/**
 * The picked props are spread onto each line alike, so all currencies of a transfer share one
 * sign, colour and precision. `isScam` isn't among them.
 */
interface ExtraCurrencyLinesProps extends Pick<RowAmountProps, 'sign' | 'color' | 'precision'> {
  carried: ExtraCurrency;
  owner: Address | string;
}

/** One for each currency that the owner's hints know. */
export function ExtraCurrencyLines({ carried, owner, ...look }: ExtraCurrencyLinesProps) {
  // While there is no map, nothing is drawn.
  const currencies = useExtraCurrencyMap(carried, owner);
  return Object.values(currencies ?? {}).map(({ amount, preview }) => (
    <RowAmount key={preview.id} value={amount} decimals={preview.decimals} symbol={preview.symbol} {...look} />
  ));
}

const styles = StyleSheet.create({
  line: { flexDirection: 'row', alignItems: 'baseline', maxWidth: '100%' },
  digits: { flexShrink: 0, maxWidth: '100%' },
  beforeWarning: { maxWidth: '55%' },
  symbol: { flexShrink: 1 },
  small: { fontSize: 15 },
  worth: { alignSelf: 'flex-end', height: 20, paddingHorizontal: 0, backgroundColor: 'transparent' },
});
