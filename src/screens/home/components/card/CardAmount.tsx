import { StyleSheet } from 'react-native';
import { PriceComponent } from '@/ui/format/PriceComponent';
import type { Theme } from '@/ui/theme/palettes';
import { Typography } from '@/ui/theme/typography';

interface CardAmountProps {
  /** In nanotons. */
  amount: bigint;
  theme: Theme;
}

/** The large amount of the card. */
export const CardAmount = ({ amount, theme }: CardAmountProps) => (
  <PriceComponent
    amount={amount}
    theme={theme}
    shrinks
    style={styles.amount}
    textStyle={[Typography.semiBold32_38, { color: theme.textUnchangeable }]}
    centsTextStyle={{ color: theme.textSecondary }}
  />
);

export const AMOUNT_HEIGHT = 38;

const styles = StyleSheet.create({
  amount: { alignSelf: 'center', height: AMOUNT_HEIGHT, paddingHorizontal: 0, backgroundColor: 'transparent' },
});
