/*
 * Takes one hook from its initial text to a typed one and compares the third element, what is
 * sent, with what was put in.
 */
import { act, renderHook } from '@testing-library/react';
import { expect, test } from 'vitest';
import { useComment } from './useComment';

test('a typed memo is sent without the blanks around it, a given one to the letter', () => {
  const { result } = renderHook(() => useComment(' order 5\n', ''));
  const sent = () => result.current[2];
  expect(sent()).toBe(' order 5\n');
  act(() => result.current[1](' 8412073 \n'));
  expect(result.current[0]).toBe(' 8412073 \n');
  expect(sent()).toBe('8412073');
});
