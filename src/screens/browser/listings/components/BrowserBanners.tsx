import { useFocusEffect } from '@react-navigation/native';
import { useState } from 'react';
import { StyleSheet, useWindowDimensions } from 'react-native';
import Animated, {
  useAnimatedRef,
  useAnimatedScrollHandler,
  useReducedMotion,
  useSharedValue,
} from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import { isWeb } from '@/platform/os';
import { listingKey } from '../data/arrangeListings';
import { cardAt, createAutoAdvance } from '../data/autoAdvance';
import type { BrowserListing } from '../data/listings';
import type { OpenListing } from '../data/useOpenListing';
import { BrowserBanner } from './BrowserBanner';
import { snappingList } from './snapping';

interface BrowserBannersProps {
  banners: readonly BrowserListing[];
  /** Its pane is the selected one. */
  isShown: boolean;
  onOpen: OpenListing;
}

/** The carousel. Nothing in it is drawn again when it moves. */
export function BrowserBanners({ banners, isShown, onOpen }: BrowserBannersProps) {
  const window = useWindowDimensions();
  const cardWidth = 0.85 * window.width;
  const gap = (window.width - cardWidth) / 2;
  const isCalm = useReducedMotion();
  const list = useAnimatedRef<Animated.ScrollView>();
  const pan = useSharedValue(0);
  const [{ start, setIndex, beginDrag, endDrag }] = useState(() => createAutoAdvance());
  const count = banners.length;

  useFocusEffect(() => {
    if (isShown && !isCalm) return start(count, (index) => list.current?.scrollTo({ x: index * cardWidth }));
  });

  const follow = useAnimatedScrollHandler(
    ({ contentOffset }) => {
      const index = cardAt(contentOffset.x, cardWidth);
      if (index !== cardAt(pan.get(), cardWidth)) scheduleOnRN(setIndex, index);
      pan.set(contentOffset.x);
    },
    [cardWidth, pan, setIndex],
  );

  const dragEvents = isWeb
    ? { onTouchStart: beginDrag, onTouchEnd: endDrag, onTouchCancel: endDrag }
    : { onScrollBeginDrag: beginDrag, onScrollEndDrag: endDrag };

  return (
    <Animated.ScrollView
      ref={list}
      horizontal
      snapToInterval={cardWidth}
      disableIntervalMomentum
      decelerationRate={1}
      showsHorizontalScrollIndicator={false}
      scrollEventThrottle={24}
      onScroll={follow}
      {...dragEvents}
      style={[styles.list, snappingList(gap)]}
      contentContainerStyle={{ paddingHorizontal: gap }}
    >
      {banners.map((banner, index) => (
        <BrowserBanner
          key={listingKey(banner)}
          banner={banner}
          index={index}
          width={cardWidth}
          pan={pan}
          onOpen={onOpen}
        />
      ))}
    </Animated.ScrollView>
  );
}

const styles = StyleSheet.create({ list: { flexGrow: 0 } });
