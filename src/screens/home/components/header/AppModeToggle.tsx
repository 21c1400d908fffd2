import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { StyleSheet, useWindowDimensions, View } from 'react-native';
import Animated, {
  interpolateColor,
  type SharedValue,
  useAnimatedStyle,
  useSharedValue,
  withTiming,
} from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import { useAccountOfKind } from '@/core/appState/useScreenAccount';
import { useAppMode } from '@/core/preferences/appMode';
import { t } from '@/i18n/t';
import { queries } from '@/sync/cache/queries';
import { queryClient } from '@/sync/cache/queryClient';
import { Press } from '@/ui/components/Press';
import { Icon } from '@/ui/icons/Icon';
import type { IconName } from '@/ui/icons/paths';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';

export const APP_MODE_TOGGLE_HEIGHT = 36;
const TOGGLE_BORDER_WIDTH = 2;
const ICON_SIZE = 16;
/** Two of them leave a margin on the narrowest screen. */
const WIDEST_HALF = 128;
/** Where the wallet's picture ends in the header, with some room after it. */
const PICTURE_END = 74;

interface AppModeToggleProps {
  /** Acts on the hardware-wallet account in use. */
  isLedger?: boolean;
  /** How far the list of home is scrolled; negative while it is pulled down. */
  scrollOffsetSv: SharedValue<number>;
  /** With the safe area's upper edge. */
  walletHeaderHeight: number;
  /** The part of that height above the header's content row. */
  headerTopPadding: number;
}

/** Floats below the header of home, and stays in its content row while the list scrolls on. */
export function AppModeToggle(props: AppModeToggleProps) {
  const { isLedger, scrollOffsetSv, walletHeaderHeight, headerTopPadding } = props;
  const theme = useTheme();
  const address = useAccountOfKind(isLedger)?.addressString;
  const [isWallet, setAppMode] = useAppMode(address, { isLedger });

  // The thumb runs ahead of the stored mode, which follows when it arrives.
  const [isToggleInWalletMode, setIsToggleInWalletMode] = useState(isWallet);
  const shown = `${address} ${isWallet}`;
  const [followed, setFollowed] = useState(shown);
  if (followed !== shown) {
    setFollowed(shown);
    setIsToggleInWalletMode(isWallet);
  }

  const labels = [t('common.wallet'), t('common.cards')] as const;
  const toggleWidth = Math.min(Math.max(...labels.map((label) => label.length)) * 10 + 36, WIDEST_HALF);

  const onSwitchAppMode = useEffectEvent((toWallet: boolean) => {
    setAppMode(toWallet);
    if (!toWallet && address) queryClient.invalidateQueries({ queryKey: queries.nuvela(address).iban });
  });
  /** 0 on the wallet side, 1 on the cards side. */
  const position = useSharedValue(isWallet ? 0 : 1);
  const isFirstDrawing = useRef(true);
  useEffect(() => {
    if (isFirstDrawing.current) {
      isFirstDrawing.current = false;
      return;
    }
    const arrive = () => onSwitchAppMode(isToggleInWalletMode);
    position.value = withTiming(isToggleInWalletMode ? 0 : 1, undefined, (isDone) => {
      if (isDone) scheduleOnRN(arrive);
    });
  }, [isToggleInWalletMode, position]);

  const restTop = walletHeaderHeight + 8;
  const pinnedTop = walletHeaderHeight - ((walletHeaderHeight - headerTopPadding) / 2 + APP_MODE_TOGGLE_HEIGHT / 2);
  // In the header of a narrow phone it makes way for the wallet's picture, as far as there is room on its other side.
  const margin = useWindowDimensions().width / 2 - toggleWidth;
  const aside = Math.max(0, Math.min(PICTURE_END - margin, margin - 4));
  const place = useAnimatedStyle(() => {
    const top = Math.max(restTop - scrollOffsetSv.value, pinnedTop);
    const pinned = Math.max(0, (restTop - top) / (restTop - pinnedTop));
    return { transform: [{ translateX: aside * pinned }, { translateY: top }] };
  });
  const thumb = useAnimatedStyle(() => ({
    transform: [{ translateX: position.value * (toggleWidth - 2 * TOGGLE_BORDER_WIDTH) }],
  }));

  return (
    <Animated.View style={[styles.place, place]}>
      <Press
        role="switch"
        label={labels[1]}
        checked={!isToggleInWalletMode}
        onPress={() => setIsToggleInWalletMode((inWalletMode) => !inWalletMode)}
        pressedStyle={null}
        style={[styles.pill, { width: toggleWidth * 2, backgroundColor: theme.surfaceOnDark }]}
      >
        <Animated.View style={[styles.thumb, { width: toggleWidth, backgroundColor: theme.white }, thumb]} />
        <Half icon="wallet" label={labels[0]} side={0} position={position} />
        <Half icon="card" label={labels[1]} side={1} position={position} />
      </Press>
    </Animated.View>
  );
}

interface HalfProps {
  icon: IconName;
  label: string;
  side: 0 | 1;
  position: SharedValue<number>;
}

function Half({ icon, label, side, position }: HalfProps) {
  const theme = useTheme();
  const [dark, light] = [theme.black, theme.textUnchangeable];
  const text = useAnimatedStyle(() => ({
    color: interpolateColor(Math.abs(position.value - side), [0, 1], [dark, light]),
  }));
  const active = useAnimatedStyle(() => ({ opacity: 1 - Math.abs(position.value - side) }));
  return (
    <View style={styles.half}>
      <View>
        <Icon name={icon} size={ICON_SIZE} color={theme.iconUnchangeable} />
        <Animated.View style={[StyleSheet.absoluteFill, active]}>
          <Icon name={icon} size={ICON_SIZE} color={dark} />
        </Animated.View>
      </View>
      <Animated.Text style={[Typography.medium15_20, text]}>{label}</Animated.Text>
    </View>
  );
}

const styles = StyleSheet.create({
  place: {
    position: 'absolute',
    top: 0,
    left: 0,
    right: 0,
    zIndex: 10,
    alignItems: 'center',
    pointerEvents: 'box-none',
  },
  pill: { flexDirection: 'row', height: APP_MODE_TOGGLE_HEIGHT, borderRadius: APP_MODE_TOGGLE_HEIGHT / 2 },
  thumb: {
    position: 'absolute',
    top: TOGGLE_BORDER_WIDTH,
    left: TOGGLE_BORDER_WIDTH,
    height: APP_MODE_TOGGLE_HEIGHT - 2 * TOGGLE_BORDER_WIDTH,
    borderRadius: APP_MODE_TOGGLE_HEIGHT / 2 - TOGGLE_BORDER_WIDTH,
  },
  half: { flex: 1, flexDirection: 'row', alignItems: 'center', justifyContent: 'center', gap: 6 },
});
