import { StyleSheet, Text, View } from 'react-native';
import { useSharedValue } from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useSelectedAccount } from '@/core/appState/appStateAtom';
import { useWalletName } from '@/i18n/useWalletName';
import { fragment } from '@/navigation/fragment';
import { useAccountLite } from '@/sync/accountLite';
import { NATIVE_DISPLAY_SYMBOL } from '@/ui/format/currency';
import { ValueComponent } from '@/ui/format/ValueComponent';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';
import { AppModeToggle } from './AppModeToggle';
import { HEADER_ROW_HEIGHT } from './cardLayout';

/** The selected wallet: name, address and balance. */
export const WalletFragment = fragment(function Wallet() {
  const theme = useTheme();
  const { top } = useSafeAreaInsets();
  const { walletName } = useWalletName();
  const account = useSelectedAccount();
  const lite = useAccountLite(account?.addressString);
  const scrollOffset = useSharedValue(0);
  if (!account) return null;

  return (
    <View style={[styles.fill, { backgroundColor: theme.backgroundPrimary }]}>
      <View style={[styles.card, { paddingTop: top, backgroundColor: theme.backgroundUnchangeable }]}>
        <View style={styles.header}>
          <Text style={[Typography.semiBold17_24, { color: theme.textUnchangeable }]}>{walletName}</Text>
        </View>
        <Text style={[Typography.semiBold32_38, styles.balance, { color: theme.textUnchangeable }]}>
          {lite ? <ValueComponent value={lite.balance} precision={2} /> : '–'} {NATIVE_DISPLAY_SYMBOL}
        </Text>
        <Text selectable style={[Typography.regular15_20, styles.address, { color: theme.textUnchangeable }]}>
          {account.addressString}
        </Text>
      </View>
      <AppModeToggle
        scrollOffsetSv={scrollOffset}
        walletHeaderHeight={top + HEADER_ROW_HEIGHT}
        headerTopPadding={top}
      />
    </View>
  );
});

const styles = StyleSheet.create({
  fill: { flex: 1 },
  card: { paddingHorizontal: 16, paddingBottom: 24, borderBottomStartRadius: 20, borderBottomEndRadius: 20 },
  header: { height: HEADER_ROW_HEIGHT, alignItems: 'center', justifyContent: 'center' },
  balance: { marginTop: 72, textAlign: 'center' },
  address: { marginTop: 8, textAlign: 'center', opacity: 0.7 },
});
