/*
 * Feeds `useCardInSight` layout events made by hand and records where it scrolls a fake list.
 */
import { renderHook } from '@testing-library/react';
import type { LayoutChangeEvent, ScrollViewInstance } from 'react-native';
import { expect, test } from 'vitest';
import { useCardInSight } from './useCardInSight';

const at = (y: number, height: number) =>
  ({ nativeEvent: { layout: { x: 0, y, width: 320, height } } }) as LayoutChangeEvent;

test('the list moves no further than the card that is typed in needs, also when that has the focus first', () => {
  const { listRef, ...sight } = renderHook(() => useCardInSight<string>()).result.current;
  const moves: (number | undefined)[] = [];
  const scrollTo = ({ y }: { y?: number }) => void moves.push(y);
  listRef.current = { scrollTo } as unknown as ScrollViewInstance;
  sight.onCardLayout('first', at(16, 184));
  // Nothing moves yet, as the list has no height.
  sight.onCardFocus('first');
  sight.onListLayout(at(0, 420));
  // The card ends at 200. With the margin of 16 that is less than 420, so the target is held at 0.
  expect(moves).toEqual([0]);
  sight.onListLayout(at(0, 150));
  // 200 + 16 - 150 = 66.
  expect(moves).toEqual([0, 66]);
});
