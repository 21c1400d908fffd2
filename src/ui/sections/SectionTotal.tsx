import { StyleSheet } from 'react-native';
import { PriceComponent } from '../format/PriceComponent';
import { UnreadAmount } from '../format/UnreadAmount';
import { useTheme } from '../theme/ThemeProvider';
import { Typography } from '../theme/typography';

interface SectionTotalProps {
  /** In nanotons, or in billionths of the unit that costs `priceUSD`. Undefined while it isn't known. */
  amount: bigint | undefined;
  priceUSD?: number;
}

/** What a folded section is worth, at the end of its face. */
export function SectionTotal({ amount, priceUSD }: SectionTotalProps) {
  const theme = useTheme();
  if (amount === undefined) return <UnreadAmount />;
  return (
    <PriceComponent
      amount={amount}
      priceUSD={priceUSD}
      theme={theme}
      hideCentsIfNull
      shrinks
      style={styles.total}
      textStyle={[Typography.semiBold17_24, { color: theme.textPrimary }]}
    />
  );
}

const styles = StyleSheet.create({
  total: { flexShrink: 1, alignSelf: 'center', height: 24, paddingHorizontal: 0, backgroundColor: 'transparent' },
});
