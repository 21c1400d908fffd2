/*
 * Draws one side of an exchange as a card: a coin, and a number field whose font size follows its
 * content. The field is controlled, so typed text goes through `useErasing` to `onChange` and
 * shows up only when the parent hands it back as `amount`. The width measured at layout and the
 * amount together decide the font size. Without `onChange` the same field is read-only, which lets
 * both sides of an exchange look alike.
 */
import { type ReactNode, useRef, useState } from 'react';
import { StyleSheet, Text, TextInput, type TextInputInstance, useWindowDimensions, View } from 'react-native';
import { isWeb } from '@/platform/os';
import { keepCaret } from '@/ui/components/fieldFocus';
import { useErasing } from '@/ui/components/useErasing';
import { raisedTheme } from '@/ui/theme/raisedTheme';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';
import { CoinItem } from '../../../products/components/rows/CoinItem';
import { fittedFontSize } from '../data/amountField';
import type { CoinFace } from '../data/coinFace';

interface AmountCardProps {
  label: string;
  coin: CoinFace;
  amount: string;
  /** Without it the amount is only shown. */
  onChange?: (text: string) => void;
  /** Lies over the card. */
  children?: ReactNode;
}

/** One side of an exchange: the currency, and how much of it. */
export function AmountCard({ label, coin, amount, onChange, children }: AmountCardProps) {
  const theme = useTheme();
  const field = useRef<TextInputInstance>(null);
  const { onKeyPress, onChangeText } = useErasing(amount, onChange);
  // Stays 0 until the first layout is reported; the state change then renders the field again with
  // a size for its real width.
  const [width, setWidth] = useState(0);
  // An empty amount is measured as `0`, the placeholder seen in its place. The line height is 1.4
  // times this size, so sizes up to 34 (47.6) fit the field's fixed height of 48.
  const fontSize = fittedFontSize(amount || '0', width);
  // Beside the currency the longest amount would be too small to read.
  const isStacked = useWindowDimensions().width < 360;

  return (
    <View style={[styles.card, { backgroundColor: theme.surfaceOnElevation }]}>
      <Text style={[Typography.regular15_20, styles.label, { color: theme.textSecondary }]}>{label}</Text>
      <View style={!isStacked && styles.row}>
        <View style={!isStacked && styles.coin}>
          <CoinItem {...coin} theme={raisedTheme(theme)} isPressable={false} />
        </View>
        <View
          style={isStacked ? styles.below : styles.beside}
          onLayout={({ nativeEvent }) => setWidth(nativeEvent.layout.width)}
        >
          <TextInput
            ref={field}
            aria-label={label}
            value={amount}
            readOnly={!onChange}
            onKeyPress={onKeyPress}
            onChangeText={(text) => {
              onChangeText(text);
              keepCaret(field.current);
            }}
            inputMode="decimal"
            autoComplete="off"
            placeholder="0"
            placeholderTextColor={theme.textPrimary}
            cursorColor={theme.accent}
            style={[
              Typography.semiBold17_24,
              styles.field,
              { color: theme.textPrimary, fontSize, lineHeight: fontSize * 1.4 },
              isWeb && withoutOutline,
            ]}
          />
        </View>
      </View>
      {children}
    </View>
  );
}

/**
 * Hides the browser's focus ring. React Native's style types don't know the value `none`, hence
 * the cast, and it is applied on the web only.
 */
const withoutOutline = { outlineStyle: 'none' } as object;

/**
 * The label's negative margin pulls the coin row 8 up over it, and `zIndex` keeps the label on
 * top. The coin's margin of -16 cancels the 16 to the right of the field: in a card 340 wide the
 * field takes 122.4 and the coin 217.6.
 */
const styles = StyleSheet.create({
  card: { borderRadius: 20, paddingTop: 16, paddingBottom: 12 },
  label: { marginHorizontal: 20, marginBottom: -8, zIndex: 1 },
  row: { flexDirection: 'row', alignItems: 'center' },
  coin: { flex: 1, marginRight: -16 },
  beside: { width: '36%', marginRight: 16 },
  below: { marginHorizontal: 20, marginTop: -20, marginBottom: 8 },
  field: { width: '100%', height: 48, padding: 0, textAlign: 'right' },
});
