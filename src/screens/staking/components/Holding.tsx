import { StyleSheet, View } from 'react-native';
import { AmountLine } from '@/ui/assets/AmountLine';
import { NATIVE_DISPLAY_SYMBOL } from '@/ui/format/currency';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Worth } from './Worth';

export interface HoldingProps {
  /** In billionths. Undefined while it isn't known. */
  amount: bigint | undefined;
  /** REZA when absent. */
  symbol?: string;
  precision: number;
  /** What `Worth` gets. The amount itself when absent. */
  worth?: { amount: bigint | undefined; priceUSD?: number };
}

/** An amount over what it is worth, at the right of a row. */
export function Holding({ amount, symbol = NATIVE_DISPLAY_SYMBOL, precision, worth = { amount } }: HoldingProps) {
  const theme = useTheme();
  return (
    <View style={styles.column}>
      <AmountLine
        value={amount}
        symbol={symbol}
        precision={precision}
        theme={theme}
        symbolStyle={[styles.symbol, { color: theme.textSecondary }]}
      />
      <Worth {...worth} />
    </View>
  );
}

const styles = StyleSheet.create({
  column: { flexShrink: 1, alignItems: 'flex-end' },
  symbol: { fontSize: 15, lineHeight: 20 },
});
