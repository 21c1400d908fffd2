/*
 * Draws the parts of the home screen: wallet header, sync state, balance cards, action buttons,
 * hardware-wallet accounts and skeletons. They sit under a jotai Provider whose store comes from
 * useOneWallet, so components that read atoms find that store's values instead of those of the
 * surrounding app. Theme and navigation are fetched once at the top and handed down as props where
 * a component asks for them.
 */
import { Provider } from 'jotai';
import { StyleSheet, View } from 'react-native';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { AssetSkeleton } from '@/screens/home/components/AssetSkeleton';
import { AnimatedPriceLoader } from '@/screens/home/components/card/AnimatedPriceLoader';
import { CardAddress } from '@/screens/home/components/card/CardAddress';
import { CardAmount } from '@/screens/home/components/card/CardAmount';
import { CardBackground } from '@/screens/home/components/card/CardBackground';
import { SelectedWallet } from '@/screens/home/components/header/SelectedWallet';
import { LedgerWalletItem } from '@/screens/home/components/LedgerWalletItem';
import { WalletActionButton } from '@/screens/home/components/WalletActionButton';
import { WalletActions } from '@/screens/home/components/WalletActions';
import { WalletSkeleton } from '@/screens/home/components/WalletSkeleton';
import { HeaderSyncStatus } from '@/ui/components/HeaderSyncStatus';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Sample } from './Sample';
import { walletAddress as address, useOneWallet } from './useOneWallet';

/**
 * From nothing to very long, to show how the card copes with width. At TON's nine decimals these
 * are 0, 1250, 123456789.123456789 and 9876543210123.456789123. They are also the React keys
 * within a card, so no amount may occur twice.
 */
const amounts = [0n, 1_250_000_000_000n, 123_456_789_123_456_789n, 9_876_543_210_123_456_789_123n];
/**
 * The const assertion keeps the names as literals; as plain strings they would not fit an action
 * type made of fixed names.
 */
const actions = ['buy', 'receive', 'deposit', 'swap', 'send', 'sendSolana', 'scan'] as const;

/**
 * The wallet card and the other card come from one map over true and false, so both show the same
 * amounts, loader and address and differ only through isWallet. Of the hardware accounts, index 0
 * is the selected one.
 */
export function Home() {
  const theme = useTheme();
  // Passed to the action buttons, so pressing one can navigate for real, away from this page.
  const navigation = useTypedNavigation();
  return (
    <Provider store={useOneWallet()}>
      <Sample name="Wallet in use, on dark and on light">
        <View style={[styles.plate, { backgroundColor: theme.backgroundUnchangeable }]}>
          <SelectedWallet />
        </View>
        <View style={[styles.plate, { backgroundColor: theme.white }]}>
          <SelectedWallet onLightBackground />
        </View>
      </Sample>
      <Sample name="Sync state" row>
        <HeaderSyncStatus />
        <HeaderSyncStatus size={20} />
      </Sample>
      {[true, false].map((isWallet) => (
        <Sample key={`${isWallet}`} name={isWallet ? 'Card of the wallet' : 'Card of the cards'}>
          <View style={styles.card}>
            <CardBackground isWallet={isWallet} theme={theme} />
            {amounts.map((amount) => (
              <CardAmount key={`${amount}`} amount={amount} theme={theme} />
            ))}
            <AnimatedPriceLoader style={styles.loader} />
            <CardAddress address={address} isWallet={isWallet} theme={theme} />
          </View>
        </Sample>
      ))}
      <Sample name="Action row">
        <View style={styles.wide}>
          <WalletActions theme={theme} navigation={navigation} isTestnet={false} actionAsset={{ type: 'ton' }} />
        </View>
      </Sample>
      <Sample name="Every action" row>
        {actions.map((type) => (
          <View key={type} style={styles.action}>
            <WalletActionButton action={{ type }} navigation={navigation} theme={theme} />
          </View>
        ))}
      </Sample>
      <Sample name="Hardware-wallet accounts">
        {[0, 1].map((index) => (
          <LedgerWalletItem
            key={index}
            selected={index === 0}
            ledgerWallet={{ acc: index, address: address.toString(), publicKey: new Uint8Array(32) }}
          />
        ))}
      </Sample>
      <Sample name="While nothing is known yet: home, an asset">
        <View style={[styles.wide, styles.screen]}>
          <WalletSkeleton />
        </View>
        <View style={[styles.wide, styles.screen]}>
          <AssetSkeleton />
        </View>
      </Sample>
    </Provider>
  );
}

/**
 * Clipping does two things here: it cuts the card's background to the rounded corners, and it
 * limits each skeleton to 600 in height so that a full-screen placeholder does not stretch the
 * page. The wide style reaches 16 further out on both sides.
 */
const styles = StyleSheet.create({
  plate: { padding: 12, borderRadius: 20 },
  card: { alignItems: 'center', gap: 8, paddingVertical: 16, borderRadius: 20, overflow: 'hidden' },
  loader: { height: 38 },
  wide: { marginHorizontal: -16 },
  action: { width: 72 },
  screen: { height: 600, overflow: 'hidden' },
});
