/*
 * Draws the right end of an account's row: the amount in the account's own currency and, below it,
 * its worth at the owner's current prices. The amount needs nothing but the account, so it shows
 * while the worth is still to come.
 */
import { StyleSheet, View } from 'react-native';
import { nuvelaWorth, useNuvelaPrices } from '@/sync/balances/cardBalance';
import type { GeneralNuvelaAccount } from '@/sync/card/cardRecords';
import type { Address } from '@/ton/address';
import { AmountLine } from '@/ui/assets/AmountLine';
import { PriceComponent } from '@/ui/format/PriceComponent';
import { UnreadAmount } from '@/ui/format/UnreadAmount';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';

/** What an account holds, and below it what that is worth. */
export function AccountBalance({ owner, account }: { owner: Address; account: GeneralNuvelaAccount }) {
  const theme = useTheme();
  // The price hook has to run before the early return, as hooks must be called in the same order
  // on each render.
  const worth = nuvelaWorth(account, useNuvelaPrices(owner));
  if (!account.cryptoCurrency) return null;

  const { ticker, decimals } = account.cryptoCurrency;
  const secondary = { color: theme.textSecondary };
  // `BigInt` raises on a fraction, so the balance must be a whole number of the smallest units.
  // With 9 decimals 3 places show, with any other number 2. The worth has three cases: undefined
  // draws a placeholder, a bigint the price, and anything else leaves the line out.
  return (
    <View style={styles.lines}>
      <AmountLine
        value={BigInt(account.balance)}
        decimals={decimals}
        precision={decimals === 9 ? 3 : 2}
        forcePrecision
        symbol={ticker}
        symbolStyle={secondary}
        theme={theme}
      />
      {worth === undefined ? <UnreadAmount width={56} lineHeight={20} /> : null}
      {typeof worth === 'bigint' ? (
        <PriceComponent
          amount={worth}
          theme={theme}
          style={styles.worth}
          textStyle={[Typography.regular15_20, secondary]}
        />
      ) : null}
    </View>
  );
}

const styles = StyleSheet.create({
  lines: { alignItems: 'flex-end' },
  worth: { alignSelf: 'flex-end', height: 20, paddingHorizontal: 0, backgroundColor: 'transparent' },
});
