/*
 * Checks two things with a fake player: a view whose player can't be loaded still reports its end,
 * and a later view loads it and follows the focus of its tab. Both views share the `player`
 * record, which the test sets and the fake animation updates.
 */
import { NavigationContext } from '@react-navigation/native';
import { cleanup, render, waitFor } from '@testing-library/react';
import type { ContextType } from 'react';
import { afterEach, expect, test, vi } from 'vitest';
import { sandClock } from '../animations/sandClock';
import { LottieAnimView } from './LottieAnimView';

/**
 * Vitest moves `vi.mock` above the imports, so what its factory reads has to be hoisted too.
 */
const player = vi.hoisted(() => ({ canBeFetched: false, isPlaying: false }));
vi.mock('lottie-web/build/player/lottie_light', () => {
  // Throwing here makes the import fail, as a lost connection would.
  if (!player.canBeFetched) throw new Error('No connection');
  const play = (isPlaying: boolean) => () => Object.assign(player, { isPlaying });
  const animation = { play: play(true), pause: play(false), addEventListener() {}, goToAndStop() {}, destroy() {} };
  return { default: { loadAnimation: () => animation } };
});

class AlwaysInView {
  constructor(tell: (changes: { isIntersecting: boolean }[]) => void) {
    // Reports from the constructor, so the view counts as visible without any layout.
    tell([{ isIntersecting: true }]);
  }
  observe() {}
  disconnect() {}
}

afterEach(() => {
  cleanup();
  vi.unstubAllGlobals();
});

test('a run without its player reports its end; the next view plays, but not in a tab that is behind', async () => {
  vi.stubGlobal('IntersectionObserver', AlwaysInView);
  const onFinish = vi.fn();
  render(<LottieAnimView source={sandClock} autoPlay onFinish={onFinish} />);
  await waitFor(() => expect(onFinish).toHaveBeenCalledOnce());

  player.canBeFetched = true;
  let isInFront = true;
  const listeners = new Map<string, () => void>();
  const tab = {
    isFocused: () => isInFront,
    addListener: (event: string, tell: () => void) => void listeners.set(event, tell),
  };
  // The cast is needed because `tab` has only the two members used here.
  render(
    <NavigationContext value={tab as unknown as ContextType<typeof NavigationContext>}>
      <LottieAnimView source={sandClock} autoPlay loop />
    </NavigationContext>,
  );
  await waitFor(() => expect(player.isPlaying).toBe(true));

  // `blur` comes first because the animation is already playing, so each event has to change
  // something. The flag is set before the listener runs, so that `isFocused` agrees with the
  // event.
  for (const event of ['blur', 'focus']) {
    isInFront = event === 'focus';
    listeners.get(event)?.();
    expect(player.isPlaying).toBe(isInFront);
  }
});
