import { useState } from 'react';
import type { LayoutChangeEvent, PressableProps } from 'react-native';

/** A finger needs as much on either side, in points. */
const FINGER = 44;

/** How much wider the touch area is than what is seen. A side that isn't named gets what a finger needs. */
export type TouchSlop = number | { top?: number; left?: number; bottom?: number; right?: number };

const noRoom = { x: 0, y: 0 };

/** A control is measured as it is laid out, so that only a small one is drawn again. */
export function useTouchArea(own: TouchSlop | undefined, onLayout: PressableProps['onLayout']) {
  const [room, setRoom] = useState(noRoom);
  if (typeof own === 'number') return { hitSlop: own, onLayout, touchStyle: undefined };
  return {
    hitSlop: room === noRoom ? own : { top: room.y, left: room.x, bottom: room.y, right: room.x, ...own },
    onLayout(event: LayoutChangeEvent) {
      onLayout?.(event);
      const { width, height } = event.nativeEvent.layout;
      const [x, y] = [Math.max(0, (FINGER - width) / 2), Math.max(0, (FINGER - height) / 2)];
      if (x !== room.x || y !== room.y) setRoom({ x, y });
    },
    touchStyle: undefined,
  };
}
