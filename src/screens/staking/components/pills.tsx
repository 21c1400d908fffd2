import { StyleSheet, Text, View } from 'react-native';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { Press } from '@/ui/components/Press';
import { PriceComponent } from '@/ui/format/PriceComponent';
import { Icon } from '@/ui/icons/Icon';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';
import { apyText } from '../data/apyText';

// What stands under the stake on a pool's screen.

interface PricePillProps {
  /** Nanotons, or billionths of what `priceUSD` is the price of. Undefined draws nothing. */
  amount: bigint | undefined;
  priceUSD?: number;
  showSign?: boolean;
}

/** Opens the choice of the currency. */
export function PricePill({ amount, ...price }: PricePillProps) {
  const theme = useTheme();
  const { navigate } = useTypedNavigation();
  if (amount === undefined) return null;
  return (
    <Press role="button" onPress={() => navigate('Currency')} style={styles.press}>
      <PriceComponent
        {...price}
        amount={amount}
        theme={theme}
        style={{ backgroundColor: theme.surfaceOnDark }}
        textStyle={{ color: theme.textOnsurfaceOnDark }}
      />
    </Press>
  );
}

/** The icon alone while the yield isn't known. */
export function ApyPill({ apy }: { apy: number | undefined }) {
  const theme = useTheme();
  const text = apyText(apy);
  return (
    <View style={[styles.pill, { backgroundColor: theme.surfaceOnDark }]}>
      <Icon name="profit" size={16} color={theme.accentGreen} />
      {text ? <Text style={[Typography.medium15_20, { color: theme.textOnsurfaceOnDark }]}>{text}</Text> : null}
    </View>
  );
}

const styles = StyleSheet.create({
  press: { maxWidth: '100%', borderRadius: 16 },
  pill: { flexDirection: 'row', alignItems: 'center', gap: 6, height: 28, paddingHorizontal: 12, borderRadius: 16 },
});
