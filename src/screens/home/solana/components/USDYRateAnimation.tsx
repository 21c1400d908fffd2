/*
 * Shows a dollar value that climbs while the user watches. The price starts from startingPrice,
 * growPrice replaces it each second, and the amount times that price goes to AnimatedNumber.
 * Without a price above 0 a placeholder of the same line height stands in.
 */
import { useIsFocused } from '@react-navigation/native';
import { useEffect, useEffectEvent, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { UnreadAmount } from '@/ui/format/UnreadAmount';
import { Icon } from '@/ui/icons/Icon';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { growPrice, startingPrice } from '../data/growingPrice';
import { AnimatedNumber } from './AnimatedNumber';

interface USDYRateAnimationProps {
  owner: string;
  /** In whole tokens. */
  amount: number;
  /** Dollars for one token; 0 while that isn't known. */
  currentPrice: number;
}

const typography = { fontSize: 32, lineHeight: 38, fontWeight: '600' } as const;

/** What a holding of USDY is worth in dollars, growing by the second. */
export const USDYRateAnimation = (props: USDYRateAnimationProps) =>
  props.currentPrice > 0 ? (
    <GrowingValue key={props.owner} {...props} />
  ) : (
    <UnreadAmount width={160} lineHeight={typography.lineHeight} />
  );

function GrowingValue({ owner, amount, currentPrice }: USDYRateAnimationProps) {
  const color = useTheme().accentGreen;
  const isFocused = useIsFocused();
  // The initializer runs only on mount. The key by owner above makes another wallet mount anew and
  // so get its own starting price.
  const [price, setPrice] = useState(() => startingPrice(owner, currentPrice));
  // As an effect event it sees the latest price and amounts to one stable timer: the effect
  // needn't list the price and restart the interval each second.
  const tick = useEffectEvent(() => setPrice(growPrice(owner, price, currentPrice)));
  useEffect(() => {
    // No timer runs while the screen is out of focus. The price stays in state and growing resumes
    // from it.
    if (!isFocused) return;
    const timer = setInterval(() => tick(), 1000);
    return () => clearInterval(timer);
  }, [isFocused]);

  return (
    <View style={styles.row}>
      <View style={styles.arrow}>
        <Icon name="arrowUp" size={Math.round(typography.fontSize * 0.8)} color={color} />
      </View>
      <AnimatedNumber number={amount * price} decimalPlaces={4} typography={typography} color={color} />
      <Text style={[typography, { color }]}>$</Text>
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', gap: 4 },
  arrow: { marginRight: 4, transform: [{ rotate: '45deg' }] },
});
