/*
 * Builds the header that Solana asset screens share: icon, copyable address, amounts and buttons,
 * along with the texts for a unit's price and a holding's worth. Both texts come from useWorth,
 * which turns a bigint with nine decimals and a dollar price into the user's currency. The caller
 * supplies the icon and the amounts, so Summary itself knows nothing of balances.
 */
import type { ReactNode } from 'react';
import { type StyleProp, StyleSheet, Text, type TextStyle, View } from 'react-native';
import { useNetwork } from '@/core/network';
import type { SolanaReceiveParams } from '@/navigation/params/links';
import { useTabBarOverlap } from '@/navigation/tabBar';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { usePrice } from '@/sync/prices/prices';
import { SolanaWalletAddress } from '@/ui/addresses/SolanaWalletAddress';
import { fiatAmountText } from '@/ui/format/fiat';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';
import { WalletActions } from '../../components/WalletActions';

// What the screens of SOL and of a token show above their history.

interface SummaryProps {
  owner: string;
  /** SOL when absent. */
  asset?: SolanaReceiveParams['asset'];
  /** 72 across. */
  icon: ReactNode;
  /** The balance and its worth. */
  children: ReactNode;
}

export function Summary({ owner, asset, icon, children }: SummaryProps) {
  const theme = useTheme();
  const { isTestnet } = useNetwork();
  const navigation = useTypedNavigation();
  // Lifts the toast shown after copying above the part that the tab bar covers.
  const marginBottom = 70 + useTabBarOverlap();
  // The buttons get the owner as the address to receive on. The asset is passed along even when
  // absent, which leaves the action without a mint and so means SOL.
  return (
    <View style={styles.summary}>
      {icon}
      <SolanaWalletAddress
        address={owner}
        ellipsize={{ start: 4, end: 4 }}
        disableContextMenu
        copyOnPress
        copyToastProps={{ marginBottom }}
        style={styles.address}
        textStyle={[Typography.regular15_20, { color: theme.textSecondary }]}
      />
      <View style={styles.amounts}>{children}</View>
      <View style={styles.actions}>
        <WalletActions
          theme={theme}
          navigation={navigation}
          isTestnet={isTestnet}
          actionAsset={{ type: 'solana', addr: owner, asset }}
        />
      </View>
    </View>
  );
}

/** In the user's currency; empty without a price. `amount` has nine decimals. */
function useWorth(amount: bigint, usd: number, hideCentsIfNull = false): string {
  // The rates come from TON's price entry whichever asset is shown; the asset's own dollar price
  // is passed beside them.
  const [ton, currency] = usePrice();
  return fiatAmountText(amount, { usd, rates: ton.price.rates }, currency, { hideCentsIfNull });
}

/**
 * Keeps to one line, so a long amount is cut short and doesn't wrap.
 */
function Secondary({ style, children }: { style: StyleProp<TextStyle>; children: string }) {
  return (
    <Text numberOfLines={1} style={[style, { color: useTheme().textSecondary }]}>
      {children}
    </Text>
  );
}

/**
 * One whole unit in the nine decimals that useWorth expects. It fits a token with other decimals
 * too, as its price is for a whole token.
 */
const oneUnit = 10n ** 9n;

/** What one whole unit costs. */
export function UnitPrice({ usd }: { usd: number }) {
  // An empty text means that there is no price, and then nothing is rendered. Otherwise the first
  // space before a non-digit goes: '1 234.5 $' becomes '1 234.5$', while the space between digits
  // stays.
  const price = useWorth(oneUnit, usd);
  return price ? <Secondary style={Typography.regular13_18}>{price.replace(/ (?=\D)/, '')}</Secondary> : null;
}

/** Keeps its room while the price isn't known. */
export const Worth = ({ amount, usd }: { amount: bigint; usd: number }) => (
  <Secondary style={[Typography.regular15_20, styles.worth]}>{useWorth(amount, usd, true)}</Secondary>
);

const styles = StyleSheet.create({
  summary: { alignItems: 'center', paddingTop: 24 },
  address: { marginTop: 8 },
  // The address above takes touches on some of it.
  amounts: {
    alignItems: 'center',
    gap: 4,
    maxWidth: '100%',
    marginTop: 8,
    paddingHorizontal: 16,
    pointerEvents: 'none',
  },
  worth: { minHeight: 20 },
  actions: { width: '100%', marginTop: 24 },
});
