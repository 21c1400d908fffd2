/*
 * Checks with fake timers how children that leave `Places` linger, come back and finally go.
 */
import { act, cleanup, render, screen } from '@testing-library/react';
import { Text } from 'react-native';
import { afterEach, expect, test, vi } from 'vitest';
import { Places } from './Places';

afterEach(() => {
  cleanup();
  vi.useRealTimers();
});

/**
 * The key is the first letter, so 'b' and 'b is sent' are the same child with a new text.
 */
const rows = (names: string[]) => (
  <Places>
    {names.map((name) => (
      <Text key={name[0]}>{name}</Text>
    ))}
  </Places>
);
const drawn = () => screen.queryAllByText(/./).map(({ textContent }) => textContent);
const pass = (ms: number) => act(() => void vi.advanceTimersByTime(ms));

test('what leaves stays in its place as it was last drawn, until that has closed', () => {
  vi.useFakeTimers();
  const { container, rerender } = render(rows(['a', 'b', 'c']));
  rerender(rows(['a', 'b is sent', 'c']));
  rerender(rows(['c', 'd']));
  expect(drawn()).toEqual(['a', 'b is sent', 'c', 'd']);
  pass(400);
  // 400 ms into its leaving 'a' returns, which cancels its removal. 'b' has 100 of its 300 + 200
  // ms left: after 99 it still stands, and the last one takes it away.
  rerender(rows(['a is back', 'c', 'd']));
  pass(99);
  expect(drawn()).toEqual(['a is back', 'b is sent', 'c', 'd']);
  pass(1);
  expect(drawn()).toEqual(['a is back', 'c', 'd']);
  rerender(rows([]));
  pass(500);
  expect(container.childNodes).toHaveLength(0);
});
