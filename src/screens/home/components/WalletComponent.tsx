/*
 * Lays out home for a software or a hardware wallet. Header and mode toggle stay outside the
 * scroll view and receive its offset; the card, the buttons and the children scroll. One layout
 * helper supplies the heights and the offset, so these parts agree with one another. The mode of
 * the address colours the area above the card, and a change of it sends the list back to its top.
 */
import { type ReactNode, useEffect, useRef } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated from 'react-native-reanimated';
import { useNetwork } from '@/core/network';
import { useAppMode } from '@/core/preferences/appMode';
import { useTabBarOverlap } from '@/navigation/tabBar';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { isIos } from '@/platform/os';
import type { Address } from '@/ton/address';
import { useWalletCardLayoutHelper } from '@/ui/assets/cardLayout';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { cardTopColor } from './card/CardBackground';
import { WalletCard } from './card/WalletCard';
import { HomeRefreshControl } from './HomeRefreshControl';
import { AppModeToggle } from './header/AppModeToggle';
import { WalletHeader } from './header/WalletHeader';
import { VersionView } from './VersionView';
import { WalletActions } from './WalletActions';

/**
 * Off iOS the refresh mark comes to rest above the header's texts, however long they are. On iOS it stands in the gap that
 * opens between header and toggle.
 */
const MARK_ABOVE = 42;

/**
 * The presence of ledgerName alone tells the two kinds apart; solanaAddress only widens what a
 * pull refreshes.
 */
interface WalletComponentProps {
  address: Address;
  publicKey: Uint8Array;
  /** Of a software wallet. */
  solanaAddress?: string;
  /** Of a hardware wallet's account. */
  ledgerName?: string;
  /** What stands below the buttons. */
  children: ReactNode;
}

/** Home of one wallet. */
export function WalletComponent({ address, publicKey, solanaAddress, ledgerName, children }: WalletComponentProps) {
  // Compared with undefined, so an empty name still means a hardware wallet.
  const isLedger = ledgerName !== undefined;
  const theme = useTheme();
  const { isTestnet } = useNetwork();
  const navigation = useTypedNavigation();
  const [isWallet] = useAppMode(address);
  const { headerTopPadding, walletHeaderHeight, walletCardHeight, scrollHandler, scrollOffsetSv } =
    useWalletCardLayoutHelper();
  // Added to the end of the content with 24 more, so the last block can be scrolled clear of the
  // tab bar.
  const tabBar = useTabBarOverlap();

  const list = useRef<Animated.ScrollView>(null);
  // biome-ignore lint/correctness/useExhaustiveDependencies: the other mode begins at its top
  useEffect(() => {
    // Also runs after the first render, when the list is at its top anyway.
    list.current?.scrollTo({ y: 0, animated: true });
  }, [isWallet]);

  // With a headerTopPadding of 60 the refresh mark is offset by 60 - 42 = 18 off iOS, and by the
  // whole header height on iOS. Card and buttons share one view because the buttons overlap the
  // card's lower edge.
  return (
    <View style={[styles.fill, { backgroundColor: theme.backgroundPrimary }]}>
      <WalletHeader
        address={address}
        ledgerName={ledgerName}
        height={walletHeaderHeight}
        walletCardHeight={walletCardHeight}
        scrollOffsetSv={scrollOffsetSv}
      />
      <AppModeToggle
        isLedger={isLedger}
        scrollOffsetSv={scrollOffsetSv}
        walletHeaderHeight={walletHeaderHeight}
        headerTopPadding={headerTopPadding}
      />
      <Animated.ScrollView
        ref={list}
        onScroll={scrollHandler}
        scrollEventThrottle={16}
        alwaysBounceVertical
        showsVerticalScrollIndicator={false}
        contentContainerStyle={{ paddingBottom: tabBar + 24 }}
        refreshControl={
          <HomeRefreshControl
            address={address}
            solanaAddress={solanaAddress}
            progressViewOffset={isIos ? walletHeaderHeight : headerTopPadding - MARK_ABOVE}
            style={styles.mark}
          />
        }
      >
        {isIos ? <View style={[styles.above, { backgroundColor: cardTopColor(isWallet, theme) }]} /> : null}
        <View collapsable={false}>
          <WalletCard
            address={address}
            pubKey={publicKey}
            isLedger={isLedger}
            height={walletCardHeight}
            walletHeaderHeight={walletHeaderHeight}
          />
          <WalletActions
            theme={theme}
            navigation={navigation}
            isTestnet={isTestnet}
            address={isLedger ? undefined : address}
            isLedger={isLedger}
          />
        </View>
        {children}
      </Animated.ScrollView>
      {isLedger ? null : <VersionView />}
    </View>
  );
}

/**
 * On iOS a pull drags the content down and bares what lies above it. The box 1000 high, ending
 * exactly where the card begins, fills that area with the card's top colour instead of the page's
 * background.
 */
const styles = StyleSheet.create({
  fill: { flex: 1 },
  // Else iOS would draw it behind the band and the card.
  mark: { zIndex: 1 },
  above: { position: 'absolute', top: -1000, left: 0, right: 0, height: 1000 },
});
