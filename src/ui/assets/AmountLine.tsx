import { type StyleProp, StyleSheet, Text, type TextStyle, View } from 'react-native';
import { PerfText } from '../components/PerfText';
import { isolateSuffix } from '../format/isolate';
import { UnreadAmount } from '../format/UnreadAmount';
import { ValueComponent } from '../format/ValueComponent';
import { valueText } from '../format/valueText';
import type { Theme } from '../theme/palettes';
import { Typography } from '../theme/typography';

interface AmountLineProps {
  /** In base units. Undefined while it isn't known. */
  value: bigint | undefined;
  decimals?: number;
  symbol: string;
  theme: Theme;
  /** The most fraction digits; two unless given. */
  precision?: number;
  /** Shows that many even if they are 0. */
  forcePrecision?: boolean;
  style?: StyleProp<TextStyle>;
  symbolStyle?: StyleProp<TextStyle>;
}

/** So many characters fit into any row. Longer numbers are measured, which takes time. */
export const SHORT_NUMBER = 10;

/** How much of an asset somebody holds. Where room is short the symbol is cut, then the digits are drawn smaller. */
export function AmountLine(props: AmountLineProps) {
  const { value, decimals, symbol, theme, precision = 2, forcePrecision, style, symbolStyle } = props;
  const text = StyleSheet.flatten([Typography.semiBold17_24, { color: theme.textPrimary }, style]);
  if (value === undefined) return <UnreadAmount lineHeight={text?.lineHeight} />;

  const amount = { value, decimals, precision, forcePrecision };
  const digits = <ValueComponent {...amount} centFontStyle={{ color: theme.textSecondary }} />;
  const [, suffix] = isolateSuffix('', ` ${symbol}`);
  if (valueText(amount).join('').length <= SHORT_NUMBER) {
    return (
      <Text numberOfLines={1} style={[text, styles.digits]}>
        {digits}
        <Text style={symbolStyle}>{suffix}</Text>
      </Text>
    );
  }
  return (
    <View style={styles.line}>
      <PerfText numberOfLines={1} adjustsFontSizeToFit style={[text, styles.digits]}>
        {digits}
      </PerfText>
      <Text numberOfLines={1} style={[text, styles.symbol, keepsBlank, symbolStyle]}>
        {suffix}
      </Text>
    </View>
  );
}

// A browser drops a blank at the start of a line. The toolkit's types know no such style.
const keepsBlank = { whiteSpace: 'pre' } as object;

const styles = StyleSheet.create({
  line: { flexDirection: 'row', alignItems: 'baseline', maxWidth: '100%' },
  digits: { flexShrink: 0, maxWidth: '100%' },
  symbol: { flexShrink: 1 },
});
