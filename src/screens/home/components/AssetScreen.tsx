import type { ReactElement, ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { useNetwork } from '@/core/network';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { AmountLine } from '@/ui/assets/AmountLine';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';
import type { ActionAsset } from '../data/actions';
import { AssetFrame } from './AssetFrame';
import { WalletActions } from './WalletActions';

interface AssetScreenProps {
  symbol: string;
  /** False for what only calls itself by a known name. */
  isVerified?: boolean;
  /** It imitates a well-known one. */
  isScam?: boolean;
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
  const { symbol, isVerified, isScam, price, icon, balance, decimals, worth, asset, isLedger, renderHistory } = props;
  const theme = useTheme();
  const { isTestnet } = useNetwork();
  const navigation = useTypedNavigation();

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
    <AssetFrame symbol={symbol} isVerified={isVerified} isScam={isScam} price={price}>
      {renderHistory(summary)}
    </AssetFrame>
  );
}

const styles = StyleSheet.create({
  content: { alignItems: 'center', paddingTop: 24 },
  balance: { marginTop: 16, marginBottom: 4, paddingHorizontal: 16, maxWidth: '100%' },
  actions: { width: '100%', marginTop: 24 },
});
