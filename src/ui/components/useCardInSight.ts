import { useRef } from 'react';
import type { LayoutChangeEvent, ScrollViewInstance } from 'react-native';

const MARGIN = 16;

/**
 * Keeps the card that is typed in above the keyboard, which makes the list lower. `list` is for the scroll view; each
 * card says where it lies, and when it takes the focus.
 */
export function useCardInSight<Name extends string>() {
  const ref = useRef<ScrollViewInstance>(null);
  const seen = useRef({ listHeight: 0, bottoms: new Map<Name, number>(), focused: null as Name | null });

  const show = () => {
    const { listHeight, bottoms, focused } = seen.current;
    const bottom = focused && bottoms.get(focused);
    // Before the list has a height, any card would seem to lie below it.
    if (bottom && listHeight) ref.current?.scrollTo({ y: Math.max(0, bottom + MARGIN - listHeight), animated: true });
  };
  return {
    listRef: ref,
    onListLayout: ({ nativeEvent: { layout } }: LayoutChangeEvent) => {
      const { listHeight } = seen.current;
      const isLower = !listHeight || layout.height < listHeight;
      seen.current.listHeight = layout.height;
      if (isLower) show();
    },
    onCardLayout: (name: Name, { nativeEvent: { layout } }: LayoutChangeEvent) => {
      const { bottoms, focused } = seen.current;
      const bottom = layout.y + layout.height;
      // By an error's line, say.
      const hasGrown = bottom > (bottoms.get(name) ?? 0);
      bottoms.set(name, bottom);
      if (hasGrown && name === focused) show();
    },
    onCardFocus: (name: Name) => {
      seen.current.focused = name;
      show();
    },
  };
}
