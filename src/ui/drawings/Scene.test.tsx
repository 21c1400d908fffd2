/*
 * Renders each scene in the table and expects silence on console.error, where React reports two
 * siblings with the same key.
 */
import { cleanup, render } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import { Scene } from './Scene';
import { type SceneName, scenes } from './scenes';

afterEach(() => {
  cleanup();
  vi.restoreAllMocks();
});

// A scene added to the table is covered without a change here.
test('every thing of a drawing is told apart from the others', () => {
  const complain = vi.spyOn(console, 'error').mockImplementation(() => {});
  for (const name of Object.keys(scenes) as SceneName[]) render(<Scene name={name} />);
  expect(complain.mock.calls).toEqual([]);
});
