import { useEffect, useReducer, useRef, useState } from 'react';
import { Keyboard, type LayoutChangeEvent, type ScrollViewInstance } from 'react-native';
import { measure, scrollTo, useAnimatedRef } from 'react-native-reanimated';
import { scheduleOnUI } from 'react-native-worklets';
import { isIos } from '@/platform/os';

const MARGIN = 16;

/**
 * Keeps the row in hand between the top of its list and the keyboard. `list` is for the scroll view, `content` for all
 * that it holds, `row` for the row. The list says when it has become lower, the row when it takes the focus.
 */
export function useRowInSight({ isNearEnd }: { isNearEnd: boolean }) {
  const list = useAnimatedRef<ScrollViewInstance>();
  const content = useAnimatedRef();
  const row = useAnimatedRef();
  const keyboardHeight = useCoveredHeight();
  const [request, show] = useReducer((count: number) => count + 1, 0);

  // biome-ignore lint/correctness/useExhaustiveDependencies: each request scrolls, also to the same row.
  useEffect(() => {
    if (request === 0) return;
    scheduleOnUI(() => {
      'worklet';
      const frame = measure(list);
      const all = measure(content);
      const place = measure(row);
      if (!frame || !all || !place) return;
      const offset = frame.pageY - all.pageY;
      const top = place.pageY - frame.pageY;
      const roomBelow = frame.height - keyboardHeight - top - place.height;
      if (isNearEnd) scrollTo(list, 0, Math.max(0, all.height - frame.height), true);
      else if (top < 0) scrollTo(list, 0, Math.max(0, offset + top - MARGIN), true);
      else if (roomBelow < 0) scrollTo(list, 0, offset - roomBelow + MARGIN, true);
    });
  }, [request, keyboardHeight]);

  const lastHeight = useRef(0);
  const onLayout = ({ nativeEvent: { layout } }: LayoutChangeEvent) => {
    if (layout.height < lastHeight.current) show();
    lastHeight.current = layout.height;
  };
  return { list, content, row, onLayout, show, keyboardHeight };
}

/** How much of the screen an iPhone's keyboard covers. On Android the screen itself becomes lower. */
function useCoveredHeight(): number {
  const [height, setHeight] = useState(0);
  useEffect(() => {
    if (!isIos) return;
    const subscriptions = [
      Keyboard.addListener('keyboardWillShow', ({ endCoordinates }) => setHeight(endCoordinates.height)),
      Keyboard.addListener('keyboardWillHide', () => setHeight(0)),
    ];
    return () => {
      for (const subscription of subscriptions) subscription.remove();
    };
  }, []);
  return height;
}
