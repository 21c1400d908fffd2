import { type SharedValue, useAnimatedScrollHandler, useSharedValue } from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { isIos } from '@/platform/os';

export const HEADER_ROW_HEIGHT = 56;

/** The bar of round buttons. Its upper half stands on the card. */
export const ACTION_ROW_HEIGHT = 96;

/** Room for the toggle, the amount and the address. */
const CARD_CONTENT_HEIGHT = 150;

export interface WalletCardLayout {
  /** Above the header's content row. */
  headerTopPadding: number;
  /** With `headerTopPadding`. */
  walletHeaderHeight: number;
  /** From the screen's upper edge: the header lies over the card. */
  walletCardHeight: number;
  scrollHandler: ReturnType<typeof useAnimatedScrollHandler>;
  /** How far the list is scrolled, in points; negative while it is pulled down. */
  scrollOffsetSv: SharedValue<number>;
}

/** What the header, the toggle and the card of one list of home go by. */
export function useWalletCardLayoutHelper(): WalletCardLayout {
  const { top } = useSafeAreaInsets();
  const scrollOffsetSv = useSharedValue(0);
  const scrollHandler = useAnimatedScrollHandler({
    onScroll: ({ contentOffset }) => scrollOffsetSv.set(contentOffset.y),
  });

  const headerTopPadding = top + (isIos ? 0 : 16);
  const walletHeaderHeight = headerTopPadding + HEADER_ROW_HEIGHT;
  const walletCardHeight = walletHeaderHeight + CARD_CONTENT_HEIGHT + ACTION_ROW_HEIGHT / 2;
  return { headerTopPadding, walletHeaderHeight, walletCardHeight, scrollHandler, scrollOffsetSv };
}
