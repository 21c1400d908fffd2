/*
 * Drives the app state through the document's visibility and checks that the hook follows it.
 */
import { act, renderHook } from '@testing-library/react';
import { useLayoutEffect } from 'react';
import { afterEach, expect, test, vi } from 'vitest';
import { useAppVisible } from './useAppVisible';

afterEach(() => {
  vi.restoreAllMocks();
});

function turn(visibility: DocumentVisibilityState) {
  vi.spyOn(document, 'visibilityState', 'get').mockReturnValue(visibility);
  document.dispatchEvent(new Event('visibilitychange'));
}

test('tells when the app comes to the front, also while its first screen is being drawn', () => {
  turn('hidden');
  const { result } = renderHook(() => {
    // A layout effect runs before the hook has subscribed, so no listener hears this change. React
    // compares the value again when it subscribes.
    useLayoutEffect(() => turn('visible'), []);
    return useAppVisible();
  });
  expect(result.current).toBe('active');
  act(() => turn('hidden'));
  expect(result.current).toBe('background');
});
