import type { ReactElement, ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useNetwork } from '@/core/network';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { ScreenHeader } from '@/ui/components/ScreenHeader';
import { VerifiedIcon } from '@/ui/icons/VerifiedIcon';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';
import { AmountLine } from '../../products/components/rows/AmountLine';
import type { ActionAsset } from '../data/actions';
import { useStatusBarOnFocus } from './useStatusBarOnFocus';
import { WalletActions } from './WalletActions';

interface AssetScreenProps {
  symbol: string;
  /** Of one whole unit, below the title. */
  price: ReactNode;
  /** 72 across. */
  icon: ReactNode;
  /** In base units. Undefined while it isn't known. */
  balance: bigint | undefined;
  decimals?: number;
  /** Of the whole balance. */
  worth: ReactNode;
  asset: ActionAsset;
  isLedger: boolean;
  /** The list that scrolls, with all of the above at its head. */
  renderHistory: (header: ReactElement) => ReactNode;
}

/** How much of one asset a wallet holds, what can be done with it, and what was. */
export function AssetScreen(props: AssetScreenProps) {
  const { symbol, price, icon, balance, decimals, worth, asset, isLedger, renderHistory } = props;
  const theme = useTheme();
  const { isTestnet } = useNetwork();
  const navigation = useTypedNavigation();
  const { top } = useSafeAreaInsets();
  useStatusBarOnFocus(theme.style === 'dark' ? 'light' : 'dark');

  const summary = (
    <View style={styles.content}>
      {icon}
      <View style={styles.balance}>
        <AmountLine
          value={balance}
          decimals={decimals}
          symbol={symbol}
          theme={theme}
          style={Typography.semiBold32_38}
        />
      </View>
      {worth}
      <View style={styles.actions}>
        <WalletActions
          theme={theme}
          navigation={navigation}
          isTestnet={isTestnet}
          actionAsset={asset}
          isLedger={isLedger}
        />
      </View>
    </View>
  );

  return (
    <View style={[styles.screen, { paddingTop: top, backgroundColor: theme.backgroundPrimary }]}>
      <ScreenHeader
        onBackPressed={navigation.goBack}
        titleComponent={
          <>
            <View style={styles.title}>
              <Text
                role="heading"
                numberOfLines={1}
                style={[Typography.semiBold17_24, styles.symbol, { color: theme.textPrimary }]}
              >
                {symbol}
              </Text>
              <VerifiedIcon size={20} />
            </View>
            {price}
          </>
        }
        style={styles.header}
      />
      {renderHistory(summary)}
    </View>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1 },
  header: { paddingHorizontal: 16 },
  title: { flexDirection: 'row', alignItems: 'center', justifyContent: 'center', gap: 6, maxWidth: '70%' },
  symbol: { flexShrink: 1 },
  content: { alignItems: 'center', paddingTop: 24 },
  balance: { marginTop: 16, marginBottom: 4, paddingHorizontal: 16, maxWidth: '100%' },
  actions: { width: '100%', marginTop: 24 },
});
