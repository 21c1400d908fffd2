import { type ComponentProps, type ComponentRef, useRef, useState } from 'react';
import type { LayoutChangeEvent, ScrollView } from 'react-native';

/** So much of what has been read stays in sight. */
const OVERLAP = 80;

/** How far somebody has read down a scroll view, and whether that is as far as they must. */
export function useReading(hasToRead: boolean) {
  const view = useRef<ComponentRef<typeof ScrollView>>(null);
  const [end, setEnd] = useState(Number.POSITIVE_INFINITY);
  const [lowest, setLowest] = useState(0);
  const see = (bottom: number) => setLowest((before) => Math.max(before, bottom));
  const scroll: ComponentProps<typeof ScrollView> = {
    ref: view,
    // Of a slower pace the phones leave out the last event, which says where it came to rest.
    scrollEventThrottle: 16,
    onLayout: ({ nativeEvent: { layout } }) => see(layout.height),
    onScroll: ({ nativeEvent }) => see(nativeEvent.contentOffset.y + nativeEvent.layoutMeasurement.height),
  };
  return {
    isDone: !hasToRead || lowest >= end,
    goOn: () => view.current?.scrollTo({ y: lowest - OVERLAP }),
    scroll,
    /** Of the last card that has to be read. Its upper half says what it does, with how much and for whom. */
    onLastLayout: ({ nativeEvent: { layout } }: LayoutChangeEvent) => setEnd(layout.y + layout.height / 2),
  };
}

export type Reading = ReturnType<typeof useReading>;
