import { useRef, useState } from 'react';
import type { LayoutChangeEvent, NativeScrollEvent, NativeSyntheticEvent } from 'react-native';
import { t } from '@/i18n/t';
import type { Scroller } from './ConfirmationFrame';

/** So much of what has been read stays in sight. */
const OVERLAP = 80;

/** How far somebody has read down a list or a scroll view, and whether that is as far as they must. */
export function useReading(hasToRead: boolean) {
  const view = useRef<Scroller | null>(null);
  const [end, setEnd] = useState(Number.POSITIVE_INFINITY);
  const [lowest, setLowest] = useState(0);
  const see = (bottom: number) => setLowest((before) => Math.max(before, bottom));
  const goOn = () => {
    const y = lowest - OVERLAP;
    if (view.current && 'scrollToOffset' in view.current) view.current.scrollToOffset({ offset: y });
    else view.current?.scrollTo({ y });
  };
  const isDone = !hasToRead || lowest >= end;
  return {
    isDone,
    /** Until all is read, a button that goes on reading stands in the place of the given one. It waits for the first layout. */
    buttonAfter: <Button extends object>(button: Button) =>
      isDone
        ? button
        : { title: t('common.continue'), disabled: lowest === 0, overrideDisabledDisplay: true, onPress: goOn },
    scroll: {
      ref: (shown: Scroller | null) => {
        view.current = shown;
      },
      // Of a slower pace the phones leave out the last event, which says where it came to rest.
      scrollEventThrottle: 16,
      onLayout: ({ nativeEvent: { layout } }: LayoutChangeEvent) => see(layout.height),
      onScroll: ({ nativeEvent }: NativeSyntheticEvent<NativeScrollEvent>) =>
        see(nativeEvent.contentOffset.y + nativeEvent.layoutMeasurement.height),
    },
    /** Of the last card that has to be read. Its upper half says what it does, with how much and for whom. */
    onLastLayout: ({ nativeEvent: { layout } }: LayoutChangeEvent) => setEnd(layout.y + layout.height / 2),
    /** Of one that has to be read to its end. */
    onWholeLayout: ({ nativeEvent: { layout } }: LayoutChangeEvent) => setEnd(layout.y + layout.height),
    /** Of a whole list, once its end is in sight. What unfolds in it afterwards has been read. */
    onListEnd: () => setEnd(0),
  };
}

export type Reading = ReturnType<typeof useReading>;
