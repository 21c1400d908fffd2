/*
 * Writes an amount and its symbol as one line of text. The value and the symbol are nested in one
 * outer `Text`, so they are cut off together and inherit its font and colour.
 */
import { type StyleProp, Text, type TextStyle } from 'react-native';
import { ValueComponent } from '@/ui/format/ValueComponent';
import type { Theme } from '@/ui/theme/palettes';
import { Typography } from '@/ui/theme/typography';

interface AmountLineProps {
  /** In base units. */
  value: bigint;
  /**
   * How many digits of `value` are the fraction: with 6, 2500000n stands for 2.5.
   */
  decimals?: number;
  symbol: string;
  theme: Theme;
  /** Shows two fraction digits even if they are 0. */
  forcePrecision?: boolean;
  /**
   * Applied last, so it wins over the font and colour set here.
   */
  style?: StyleProp<TextStyle>;
  symbolStyle?: StyleProp<TextStyle>;
}

/** How much of an asset somebody holds. */
export function AmountLine({ value, decimals, symbol, theme, forcePrecision, style, symbolStyle }: AmountLineProps) {
  return (
    <Text numberOfLines={1} style={[Typography.semiBold17_24, { color: theme.textPrimary }, style]}>
      <ValueComponent
        value={value}
        decimals={decimals}
        precision={2}
        forcePrecision={forcePrecision}
        centFontStyle={{ color: theme.textSecondary }}
      />
      <Text style={symbolStyle}>{` ${symbol}`}</Text>
    </Text>
  );
}
