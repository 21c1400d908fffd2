import { createContext, useRef, useState } from 'react';
import type { HostInstance, LayoutChangeEvent, ScrollViewInstance } from 'react-native';

const MARGIN = 16;

/** Where a text field says that it has the focus: with the view that has to be seen, and with null once it hasn't. */
export const FieldSight = createContext<((field: HostInstance | null) => void) | null>(null);

/**
 * Keeps the field that is typed in above the keyboard, which makes the list lower. `onField` is for `FieldSight` around the
 * list's content, the others are for the scroll view, `onList` as its ref.
 */
export function useFieldInSight() {
  const list = useRef<ScrollViewInstance>(null);
  const field = useRef<HostInstance>(null);
  const height = useRef(0);

  const show = () => {
    const frame = field.current && list.current;
    frame?.getInnerViewRef()?.measureInWindow((_x, start) =>
      frame.measureInWindow((_x, top, _width, room) =>
        field.current?.measureInWindow((_x, fieldTop, _width, fieldHeight) => {
          const hidden = fieldTop + fieldHeight + MARGIN - top - room;
          if (hidden > 0) frame.scrollTo({ y: top - start + hidden, animated: true });
        }),
      ),
    );
  };
  const [onList] = useState(() => (scroller: ScrollViewInstance | null) => {
    list.current = scroller;
  });
  const [onField] = useState(() => (focused: HostInstance | null) => {
    field.current = focused;
    if (focused) show();
  });
  const onLayout = ({ nativeEvent: { layout } }: LayoutChangeEvent) => {
    const isLower = layout.height < height.current;
    height.current = layout.height;
    if (isLower) show();
  };
  // An error may have come below the field.
  return { onList, onField, onLayout, onContentSizeChange: show };
}
