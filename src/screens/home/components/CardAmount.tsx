/*
 * Draws an amount in the user's currency and picks its type size from the length of the formatted
 * text, with no measuring on screen.
 */
import { StyleSheet } from 'react-native';
import { usePrice } from '@/sync/prices';
import { fiatAmountText } from '@/ui/format/fiat';
import { PriceComponent } from '@/ui/format/PriceComponent';
import type { Theme } from '@/ui/theme/palettes';
import { Typography } from '@/ui/theme/typography';

interface CardAmountProps {
  /** In nanotons. */
  amount: bigint;
  theme: Theme;
}

/** The large amount of the card, on one line whatever it comes to. */
export function CardAmount({ amount, theme }: CardAmountProps) {
  const [ton, currency] = usePrice();
  const { length } = fiatAmountText(amount, ton.price, currency);
  // Up to 18 characters keep the large type, 19 to 24 get the medium one, 25 and more the small. A
  // text of exactly 24 is therefore still medium.
  const size = length > 24 ? styles.small : length > 18 ? styles.medium : Typography.semiBold32_38;
  return (
    <PriceComponent
      amount={amount}
      theme={theme}
      style={styles.amount}
      textStyle={[size, { color: theme.textUnchangeable }]}
      centsTextStyle={{ color: theme.textSecondary }}
    />
  );
}

/**
 * Also the line height of both smaller sizes, so the card doesn't move when the size changes.
 */
export const AMOUNT_HEIGHT = 38;

const styles = StyleSheet.create({
  amount: { alignSelf: 'center', height: AMOUNT_HEIGHT, paddingHorizontal: 0, backgroundColor: 'transparent' },
  medium: { ...Typography.semiBold24_30, lineHeight: AMOUNT_HEIGHT },
  small: { ...Typography.semiBold17_24, lineHeight: AMOUNT_HEIGHT },
});
