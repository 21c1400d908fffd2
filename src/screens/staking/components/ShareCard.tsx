/*
 * Shows a share token on a card: its picture, symbol and name with the member's holding at the
 * right, and below a divider the worth of one share and a description. It reads nothing but the
 * theme by itself, so the caller supplies the amounts and the texts. Holding and rate can be
 * unknown independently of each other: the rate has its own placeholder, and the holding's values
 * go to `Holding` as they come.
 */
import { StyleSheet, Text, View } from 'react-native';
import type { Picture } from '@/platform/picture';
import { AssetRow } from '@/ui/assets/AssetRow';
import { VerifiedBadge } from '@/ui/assets/VerifiedBadge';
import { ItemDivider } from '@/ui/components/ItemDivider';
import { WImage } from '@/ui/components/WImage';
import { UnreadAmount } from '@/ui/format/UnreadAmount';
import { ValueComponent } from '@/ui/format/ValueComponent';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';
import { Holding, type HoldingProps } from './Holding';

/**
 * Picked from the props of `Holding`, so a change of their types there reaches this card without
 * an edit here.
 */
interface ShareCardProps extends Pick<HoldingProps, 'amount' | 'worth'> {
  picture: Picture;
  /**
   * Serves three times: as the row's title, as the unit of the holding and in "1 … =" before the
   * rate. The rate's own symbol is the unit of what the share gives.
   */
  symbol: string;
  name: string;
  /** What one share gives, in billionths. Undefined while it isn't known. */
  rate: { value: bigint | undefined; symbol: string; precision: number };
  description: string;
}

/** The token that stands for a stake: how many a member holds, and what one of them gives. */
export function ShareCard({ picture, symbol, name, amount, worth, rate, description }: ShareCardProps) {
  // The rate is compared with undefined, so 0n is drawn as a number and not as the placeholder. In
  // billionths, 1_050_000_000n means that one share gives 1.05.
  const theme = useTheme();
  const secondary = [Typography.regular15_20, { color: theme.textSecondary }];
  return (
    <View style={[styles.card, { backgroundColor: theme.surfaceOnBg }]}>
      <AssetRow
        theme={theme}
        icon={
          <View>
            <WImage requireSource={picture} width={46} height={46} borderRadius={23} />
            <VerifiedBadge size={20} offset={2} theme={theme} />
          </View>
        }
        name={symbol}
        subtitle={
          <Text numberOfLines={1} style={secondary}>
            {name}
          </Text>
        }
        end={<Holding amount={amount} symbol={symbol} precision={4} worth={worth} />}
      />
      <ItemDivider marginVertical={0} />
      <View style={styles.about}>
        <View style={[styles.rate, { backgroundColor: theme.backgroundPrimary }]}>
          {rate.value === undefined ? (
            <UnreadAmount width={160} />
          ) : (
            <Text style={[Typography.semiBold17_24, { color: theme.textPrimary }]}>
              {`1 ${symbol} = `}
              <ValueComponent value={rate.value} precision={rate.precision} suffix={` ${rate.symbol}`} />
            </Text>
          )}
        </View>
        <Text style={secondary}>{description}</Text>
      </View>
    </View>
  );
}

/**
 * The card clips what it holds, which keeps the row and the divider inside its rounded corners.
 */
const styles = StyleSheet.create({
  card: { borderRadius: 20, overflow: 'hidden' },
  about: { gap: 12, padding: 20, paddingTop: 16 },
  rate: { paddingHorizontal: 16, paddingVertical: 12, borderRadius: 12 },
});
