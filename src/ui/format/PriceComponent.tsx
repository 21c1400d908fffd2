import { Image } from 'expo-image';
import { type StyleProp, StyleSheet, Text, type TextStyle, View, type ViewStyle } from 'react-native';
import { usePrice } from '@/sync/prices/prices';
import { PerfText } from '../components/PerfText';
import { coins } from '../logos/coins';
import type { Theme } from '../theme/palettes';
import { Typography } from '../theme/typography';
import { NATIVE_DISPLAY_SYMBOL } from './currency';
import { fiatAmountText } from './fiat';

interface PriceComponentProps {
  /** What a screen reader calls an amount that stands without a title. */
  label?: string;
  /** In nanotons, or in the same billionths of another unit when `priceUSD` is given. */
  amount: bigint;
  theme: Theme;
  style?: StyleProp<ViewStyle>;
  textStyle?: StyleProp<TextStyle>;
  /** Of what follows the separator. */
  centsTextStyle?: StyleProp<TextStyle>;
  prefix?: string;
  suffix?: string;
  /** Shown instead of the user's primary currency. */
  currencyCode?: string;
  /** Draws the coin in front. */
  showSign?: boolean;
  /** Dollars for one whole unit, instead of the price of TON. */
  priceUSD?: number;
  /** Shows an amount of 0 without decimals. */
  hideCentsIfNull?: boolean;
  /** Draws a long text smaller in place of cutting it. Not for rows that change their width: it measures each time. */
  shrinks?: boolean;
}

/** What an amount is worth, in a pill. The text is empty until the price is known. */
export function PriceComponent({
  showSign,
  label = showSign ? NATIVE_DISPLAY_SYMBOL : undefined,
  amount,
  theme,
  style,
  textStyle,
  centsTextStyle,
  prefix = '',
  suffix = '',
  currencyCode,
  priceUSD,
  hideCentsIfNull,
  shrinks,
}: PriceComponentProps) {
  const [ton, primaryCurrency] = usePrice();
  const price = { usd: priceUSD ?? ton.price.usd, rates: ton.price.rates };
  const value = fiatAmountText(amount, price, currencyCode ?? primaryCurrency, { hideCentsIfNull });
  const text = value && prefix + value + suffix;
  const separator = text.search(/[,.]/);
  const cents = separator < 0 ? '' : text.slice(separator + 1);

  return (
    <View style={[styles.pill, { backgroundColor: theme.accent }, showSign && styles.afterSign, style]}>
      {showSign && <Image source={coins.reza} style={[styles.sign, { backgroundColor: theme.ton }]} alt="" />}
      <PerfText
        numberOfLines={1}
        adjustsFontSizeToFit={shrinks}
        minimumFontScale={0.5}
        {...(label && { role: 'group', 'aria-label': `${label}: ${text}` })}
        style={[Typography.medium15_20, styles.text, { color: theme.surfaceOnBg }, textStyle]}
      >
        {text.slice(0, text.length - cents.length)}
        {cents && <Text style={centsTextStyle}>{cents}</Text>}
      </PerfText>
    </View>
  );
}

const styles = StyleSheet.create({
  pill: {
    alignSelf: 'flex-start',
    flexDirection: 'row',
    alignItems: 'center',
    maxWidth: '100%',
    height: 28,
    borderRadius: 16,
    paddingHorizontal: 12,
  },
  afterSign: { paddingLeft: 2 },
  sign: { width: 24, height: 24, borderRadius: 12, marginRight: 4 },
  text: { flexShrink: 1, textAlign: 'center' },
});
