import { StyleSheet } from 'react-native';
import { PriceComponent } from '@/ui/format/PriceComponent';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';

interface WorthProps {
  /** Nanotons, or billionths of what `priceUSD` is the price of. Undefined draws nothing. */
  amount: bigint | undefined;
  priceUSD?: number;
}

/** The line under an amount at the right of a row. */
export function Worth({ amount, priceUSD }: WorthProps) {
  const theme = useTheme();
  if (amount === undefined) return null;
  return (
    <PriceComponent
      amount={amount}
      priceUSD={priceUSD}
      theme={theme}
      style={styles.plain}
      textStyle={[Typography.regular15_20, { color: theme.textSecondary }]}
    />
  );
}

const styles = StyleSheet.create({
  plain: { height: 20, alignSelf: 'flex-end', paddingHorizontal: 0, backgroundColor: 'transparent' },
});
