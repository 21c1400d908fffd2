/*
 * Draws home's fixed header in layers: a plain ground, a moving copy of the card's background, and
 * on top a row with the wallet on the left and price or support on the right. The scroll offset
 * drives everything through shared values, so scrolling needs no React render. Once the list
 * leaves its top, the ground and the copy appear and the name and right-hand controls fade out,
 * which frees the row for the mode toggle. The app mode picks the copy's colours and what stands
 * on the right.
 */
import { memo } from 'react';
import { StyleSheet, Text, useWindowDimensions, View } from 'react-native';
import Animated, { type SharedValue, useAnimatedStyle, useDerivedValue, withTiming } from 'react-native-reanimated';
import { useNetwork } from '@/core/network';
import { useAppMode } from '@/core/preferences/appMode';
import { t } from '@/i18n/t';
import { useSupport } from '@/navigation/support/useSupport';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { usePrice } from '@/sync/prices/prices';
import { useRates } from '@/sync/prices/rates';
import type { Address } from '@/ton/address';
import { toNano } from '@/ton/coins';
import { HEADER_ROW_HEIGHT } from '@/ui/assets/cardLayout';
import { Press } from '@/ui/components/Press';
import { PriceComponent } from '@/ui/format/PriceComponent';
import { Icon } from '@/ui/icons/Icon';
import { IcSupportMain } from '@/ui/logos/drawings';
import type { Theme } from '@/ui/theme/palettes';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';
import { CardBackground } from '../card/CardBackground';
import { SelectedWallet } from './SelectedWallet';

interface WalletHeaderProps {
  address: Address;
  /** Of a hardware wallet's account, whose header has the price alone. */
  ledgerName?: string;
  height: number;
  /**
   * The copy of the background needs the card's full height; at another height its gradient
   * wouldn't line up with the card's.
   */
  walletCardHeight: number;
  /** How far the list below is scrolled. */
  scrollOffsetSv: SharedValue<number>;
}

/** Lies over home's list: clear while it rests, then a part of the card that passes below. */
export const WalletHeader = memo(function WalletHeader(props: WalletHeaderProps) {
  const { address, ledgerName, height, walletCardHeight, scrollOffsetSv } = props;
  const theme = useTheme();
  const [isWallet] = useAppMode(address);

  // Reduces the offset to a flag, so that the styles reading it alone react when the list leaves
  // or reaches its top, not at each step of scrolling. A list pulled down has a negative offset
  // and counts as resting.
  const isScrolled = useDerivedValue(() => scrollOffsetSv.get() > 0);
  const fade = useAnimatedStyle(() => ({
    opacity: withTiming(isScrolled.get() ? 0 : 1, { duration: 200 }),
    // What can't be seen isn't pressed either: the toggle comes here.
    pointerEvents: isScrolled.get() ? 'none' : 'auto',
  }));
  // Moves the copy up as far as the list has scrolled, and the header's clipping leaves just the
  // strip that belongs there. For a card of 300, an offset of 120 gives -120, while 500 stays at
  // -300, where the copy is wholly above the header and the ground shows alone.
  const band = useAnimatedStyle(() => ({
    opacity: isScrolled.get() ? 1 : 0,
    // Out of sight it rests, so that nothing is drawn anew while the list scrolls on.
    transform: [{ translateY: -Math.min(Math.max(0, scrollOffsetSv.get()), walletCardHeight) }],
  }));
  // The same colour as the card's lower edge, so the header stays filled without a visible seam
  // once the copy has passed.
  const ground = useAnimatedStyle(() => ({ opacity: isScrolled.get() ? 1 : 0 }));

  return (
    <View style={[styles.header, { height }]}>
      <Animated.View style={[StyleSheet.absoluteFill, { backgroundColor: theme.backgroundUnchangeable }, ground]} />
      <Animated.View style={[styles.band, { height: walletCardHeight }, band]}>
        <CardBackground isWallet={isWallet} theme={theme} />
      </Animated.View>
      <View style={styles.row}>
        <SelectedWallet ledgerName={ledgerName} headerContentAnimatedStyle={fade} />
        <Animated.View style={[styles.end, fade]}>
          {isWallet ? <Price theme={theme} /> : null}
          {ledgerName ? null : isWallet ? <Change theme={theme} /> : <SupportButton theme={theme} hasName />}
        </Animated.View>
      </View>
    </View>
  );
});

/**
 * One coin is 1,000,000,000 nanotons, the unit PriceComponent is given for balances too;
 * formatting this amount yields the price of a single coin.
 */
const oneCoin = toNano('1');

/**
 * A rate of 0 is taken as no price, so the price and the arrow stay hidden instead of showing a
 * worthless coin.
 */
const useHasPrice = () => usePrice()[0].price.usd > 0;

/** What one coin costs. */
function Price({ theme }: { theme: Theme }) {
  const { navigate } = useTypedNavigation();
  if (!useHasPrice()) return null;
  return (
    <Press role="button" onPress={() => navigate('Currency')}>
      <PriceComponent
        amount={oneCoin}
        theme={theme}
        showSign
        style={{ backgroundColor: theme.surfaceOnDark }}
        textStyle={{ color: theme.textUnchangeable }}
      />
    </Press>
  );
}

/** How that has changed within a day. */
function Change({ theme }: { theme: Theme }) {
  const hasPrice = useHasPrice();
  const { isTestnet } = useNetwork();
  // On the narrowest phones the wallet's name needs the room.
  const hasRoom = useWindowDimensions().width >= 340;
  const change = useRates(['ton'], ['usd'])?.rates.TON?.diff24h?.USD;
  if (!change) return null;
  // The sign is read from the text, which may begin with a true minus or a plain hyphen. "−2.1%"
  // turns the arrow by 180 degrees and makes it red; "+2.1%" leaves it upright and green.
  const hasFallen = /^[−-]/.test(change);
  return (
    <>
      {hasPrice && hasRoom && !isTestnet ? (
        <View role="img" aria-label={change} style={hasFallen && styles.turned}>
          <Icon name="arrowUp" size={16} color={hasFallen ? theme.accentRed : theme.accentGreen} />
        </View>
      ) : null}
      <SupportButton theme={theme} />
    </>
  );
}

/**
 * The title is drawn only with hasName, but it is the button's label in both forms, so a screen
 * reader can still name the bare icon.
 */
function SupportButton({ theme, hasName }: { theme: Theme; hasName?: boolean }) {
  const support = useSupport();
  const title = t('settings.support.title');
  return (
    <Press role="button" label={title} onPress={support.onHelpCenter} style={styles.support}>
      {hasName ? <Text style={[Typography.medium15_20, { color: theme.textUnchangeable }]}>{title}</Text> : null}
      <View>
        <IcSupportMain width={34} height={34} />
        {support.notifications > 0 ? (
          <View testID="unread" style={[styles.unread, { backgroundColor: theme.accentRed }]} />
        ) : null}
      </View>
    </Press>
  );
}

/**
 * With box-none the header and its row take no touches themselves, so the gaps between their
 * controls let presses through to what lies below. Content sits at the bottom edge, which leaves
 * any height beyond the row's above it.
 */
const styles = StyleSheet.create({
  header: {
    position: 'absolute',
    top: 0,
    left: 0,
    right: 0,
    zIndex: 1,
    justifyContent: 'flex-end',
    overflow: 'hidden',
    pointerEvents: 'box-none',
  },
  band: { position: 'absolute', top: 0, left: 0, right: 0 },
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    gap: 8,
    height: HEADER_ROW_HEIGHT,
    paddingHorizontal: 16,
    pointerEvents: 'box-none',
  },
  end: { flexDirection: 'row', alignItems: 'center', gap: 4 },
  turned: { transform: [{ rotate: '180deg' }] },
  support: { flexDirection: 'row', alignItems: 'center', gap: 8 },
  unread: { position: 'absolute', top: 0, right: 0, width: 8, height: 8, borderRadius: 4 },
});
