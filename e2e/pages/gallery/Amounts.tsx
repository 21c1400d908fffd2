/*
 * Shows how amounts, fiat values, rates and dates are formatted, with one sample for each awkward
 * case. Fiat pills take their rate from the nearest price context, so the page mounts two: one
 * with prices and one with zeros, as before the first price has come. The remaining samples sit
 * outside both, since they print amounts and dates with no fiat value.
 */
import { Text } from 'react-native';
import { PriceContext, type PriceTuple } from '@/sync/prices/prices';
import { NATIVE_DISPLAY_SYMBOL } from '@/ui/format/currency';
import { formatDate, formatTime } from '@/ui/format/date';
import { humanizeNumberAdaptive } from '@/ui/format/humanizeNumber';
import { PriceComponent } from '@/ui/format/PriceComponent';
import { UnreadAmount } from '@/ui/format/UnreadAmount';
import { ValueComponent } from '@/ui/format/ValueComponent';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';
import { Sample } from './Sample';

/**
 * The rupiah is here for a currency whose amounts run large: 5 coins at a price of 1 dollar come
 * to 81,250.
 */
const rates = { USD: 1, EUR: 0.9, IDR: 16_250 };
const dollars = (usd: number) => ({ price: { usd, rates } });
/**
 * The currency is the euro, so 5 coins at 3.2 dollars are 16 dollars, or 14.4 euros.
 */
const prices: PriceTuple = [dollars(3.2), 'EUR', dollars(150), dollars(1), dollars(2_600)];
/**
 * Every price is zero while the rates stay filled in, so what this case exercises is a missing
 * price and not a missing currency.
 */
const noPrices: PriceTuple = [dollars(0), 'EUR', dollars(0), dollars(0), dollars(0)];

/** Fiat pills, amounts, short numbers and dates. */
export function Amounts() {
  // Amounts are bigints in billionths of a coin: 12_345_678_900_000n is 12,345.6789 coins. The
  // negative pill, -0.001 of a coin, is worth about a third of a euro cent, too little for two
  // decimals. In the plain samples, 1_200n is 0.0000012 and so vanishes at two decimals, while
  // 1_500_000_000n is 1.5 and has its precision forced.
  const theme = useTheme();
  // Seconds, not the milliseconds of Date.now(), which is why a day further down is 86_400. It is
  // read again on each render, so the first two dates move with the clock while the third is a
  // fixed moment.
  const now = Date.now() / 1000;
  const dim = { color: theme.textSecondary };
  // Takes the background and side padding off a pill, leaving bare text.
  const plain = { backgroundColor: 'transparent', paddingHorizontal: 0 };

  return (
    <>
      <PriceContext value={prices}>
        <Sample row name="Pill, with coin">
          <PriceComponent amount={12_345_678_900_000n} theme={theme} />
          <PriceComponent amount={12_345_678_900_000n} theme={theme} showSign centsTextStyle={{ opacity: 0.5 }} />
        </Sample>
        <Sample row name="Zero, less than a cent">
          <PriceComponent amount={0n} theme={theme} hideCentsIfNull />
          <PriceComponent amount={-1_000_000n} theme={theme} />
        </Sample>
        <Sample row name="Plain, another currency">
          <PriceComponent amount={5_000_000_000n} theme={theme} prefix="+" style={plain} textStyle={dim} />
          <PriceComponent amount={5_000_000_000n} theme={theme} currencyCode="IDR" priceUSD={1} />
        </Sample>
      </PriceContext>
      <PriceContext value={noPrices}>
        <Sample row name="Before the first price">
          <PriceComponent amount={5_000_000_000n} theme={theme} showSign />
        </Sample>
      </PriceContext>
      <Sample row name="Balance">
        <Text style={[Typography.semiBold32_38, { color: theme.textPrimary }]}>
          <ValueComponent
            value={1_234_567_890_000_000n}
            precision={2}
            centFontStyle={dim}
            suffix={` ${NATIVE_DISPLAY_SYMBOL}`}
          />
        </Text>
      </Sample>
      <Sample row name="Tiny, forced, exact">
        <ValueComponent value={1_200n} precision={2} fontStyle={dim} />
        <ValueComponent value={1_500_000_000n} precision={2} forcePrecision fontStyle={dim} suffix=" $" />
        <ValueComponent value={-1_234_567_891n} fontStyle={dim} />
      </Sample>
      <Sample row name="With a Hebrew symbol, unread">
        <ValueComponent value={1_250_007_500_000_000n} precision={2} forcePrecision fontStyle={dim} suffix=" שקל" />
        <UnreadAmount />
      </Sample>
      <Sample row name="Estimate, rate">
        <Text style={dim}>{humanizeNumberAdaptive(1234.5678)}</Text>
        <Text style={dim}>{humanizeNumberAdaptive(2.71234567, true)}</Text>
      </Sample>
      <Sample row name="Now, yesterday, long ago">
        <Text style={dim}>{`${formatDate(now)} ${formatTime(now)}`}</Text>
        <Text style={dim}>{formatDate(now - 86_400)}</Text>
        <Text style={dim}>{formatDate(1_500_000_000)}</Text>
      </Sample>
    </>
  );
}
