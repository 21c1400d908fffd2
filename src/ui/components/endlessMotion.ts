import { type CSSAnimationKeyframes, useReducedMotion } from 'react-native-reanimated';

/** A motion that the system repeats by itself, with nothing drawn again for it. It rests when less motion is asked for. */
export function useEndlessMotion(animationName: CSSAnimationKeyframes, animationDuration: number) {
  if (useReducedMotion()) return null;
  return {
    animationName,
    animationDuration,
    animationIterationCount: 'infinite',
    animationTimingFunction: 'linear',
  } as const;
}

export const fullTurn = { from: { transform: [{ rotate: '0deg' }] }, to: { transform: [{ rotate: '360deg' }] } };
