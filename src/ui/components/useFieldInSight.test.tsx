import { renderHook } from '@testing-library/react';
import type { HostInstance, LayoutChangeEvent, ScrollViewInstance } from 'react-native';
import { expect, test } from 'vitest';
import { useFieldInSight } from './useFieldInSight';

/**
 * Takes a function, not numbers, so that each measurement reads the values of that moment.
 */
const at = (place: () => [y: number, height: number]) => {
  const measureInWindow: HostInstance['measureInWindow'] = (tell) => {
    const [y, height] = place();
    tell(0, y, 320, height);
  };
  return { measureInWindow } as HostInstance;
};

test('the list moves no further than the card that is typed in needs, whatever makes that or the list change', () => {
  const { onList, onField, onLayout, onContentSizeChange } = renderHook(useFieldInSight).result.current;
  let [room, cardHeight, scrolled] = [420, 184, 0];
  const scrollTo = ({ y = 0 }) => {
    scrolled = y;
  };
  const list = at(() => [100, room]);
  const content = at(() => [100 - scrolled, 900]);
  onList({ ...list, scrollTo, getInnerViewRef: () => content } as unknown as ScrollViewInstance);
  const layOut = (height: number) => {
    room = height;
    onLayout({ nativeEvent: { layout: { height } } } as LayoutChangeEvent);
    return scrolled;
  };
  // The card ends at 300 and needs 16 more. A list from 100 with a height of 150 ends at 250, so
  // it scrolls by 66; 30 more of card makes that 96.
  onField(at(() => [116 - scrolled, cardHeight]));
  expect([scrolled, layOut(420), layOut(150)]).toEqual([0, 0, 66]);
  cardHeight += 30;
  onContentSizeChange();
  expect([scrolled, layOut(420)]).toEqual([96, 96]);
  onField(null);
  expect(layOut(150)).toBe(96);
});
