/*
 * Lays out the banners in a horizontal list that snaps card by card and moves on by itself.
 * Scrolling, by hand or by the timer, feeds the offset to the cards and reports each change of the
 * current card to the auto-advance, which then starts its next pause. So one automatic move leads
 * to the next through the scroll handler. Drag events hold the automatic moves back while a finger
 * is moving the list.
 */
import { useFocusEffect } from '@react-navigation/native';
import { useRef, useState } from 'react';
import { type GestureResponderEvent, StyleSheet, useWindowDimensions } from 'react-native';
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
  // Centres the first and last card: a window of 400 gives cards of 340 and a gap of 30.
  const gap = (window.width - cardWidth) / 2;
  const isCalm = useReducedMotion();
  const list = useAnimatedRef<Animated.ScrollView>();
  const pan = useSharedValue(0);
  // Made once per mounted carousel, so the current index and the drag flag outlive a render and
  // the functions stay the same for the scroll handler.
  const [{ start, setIndex, beginDrag, endDrag }] = useState(() => createAutoAdvance());
  const count = banners.length;

  // `start` returns its own stop function, which serves as the effect's cleanup, so the timer ends
  // when the screen loses focus. With reduced motion or a hidden pane nothing starts.
  useFocusEffect(() => {
    if (isShown && !isCalm) return start(count, (index) => list.current?.scrollTo({ x: index * cardWidth }));
  });

  const follow = useAnimatedScrollHandler(
    ({ contentOffset }) => {
      const index = cardAt(contentOffset.x, cardWidth);
      // `pan` still holds the previous offset here, so it must be set afterwards. Only a change of
      // card crosses to the JS thread, where the timer lives, and not every scroll event.
      if (index !== cardAt(pan.get(), cardWidth)) scheduleOnRN(setIndex, index);
      pan.set(contentOffset.x);
    },
    [cardWidth, pan, setIndex],
  );

  const dragEvents = useDragEvents(beginDrag, endDrag);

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

/** A browser reports only touches. As on phones, a finger that rests or scrolls the pane drags nothing. */
function useDragEvents(begin: () => void, end: () => void) {
  // A ref, since noting where the finger came down needs no new render.
  const from = useRef({ pageX: 0, pageY: 0 });
  if (!isWeb) return { onScrollBeginDrag: begin, onScrollEndDrag: end };
  return {
    onTouchStart: (event: GestureResponderEvent) => {
      from.current = fingerOf(event);
    },
    onTouchMove: (event: GestureResponderEvent) => {
      const { pageX, pageY } = fingerOf(event);
      // 10 across and 4 down counts as a drag; 4 across and 10 down doesn't, nor does a finger at
      // rest, as 0 isn't greater than 0. Repeated calls only set the same flag again.
      if (Math.abs(pageX - from.current.pageX) > Math.abs(pageY - from.current.pageY)) begin();
    },
    onTouchEnd: end,
    onTouchCancel: end,
  };
}

/**
 * `changedTouches` holds at least the finger that caused the event.
 */
const fingerOf = ({ nativeEvent }: GestureResponderEvent) => nativeEvent.changedTouches[0]!;

const styles = StyleSheet.create({ list: { flexGrow: 0 } });
