import { useSyncExternalStore } from 'react';
import { chainNow, onChainTimeSet } from '@/sync/blocks/chainClock';

const msLeft = (until: number) => until * 1000 - chainNow();

/** Whole seconds from now to a Unix time. 0 once less than one is left. */
export const secondsLeft = (until: number) => Math.max(Math.floor(msLeft(until) / 1000), 0);

function onEachSecond(until: number, tell: () => void) {
  let timer: ReturnType<typeof setTimeout> | undefined;
  // Each wait ends just behind the next change: a steady beat would drift, and now and then skip a number.
  const wait = () => {
    if (secondsLeft(until) > 0) timer = setTimeout(tick, (msLeft(until) % 1000) + 1);
  };
  const tick = () => {
    wait();
    tell();
  };
  wait();
  // One that rests may have to go on.
  const stop = onChainTimeSet(() => {
    clearTimeout(timer);
    tick();
  });
  return () => {
    stop();
    clearTimeout(timer);
  };
}

/**
 * `secondsLeft`, by the chain's clock, so it is right after a sleep too. Its component is drawn each second, and rests at 0 and
 * while it is covered.
 */
export const useCountdown = (until: number, isCovered = false) =>
  useSyncExternalStore(
    (tell) => (isCovered ? () => {} : onEachSecond(until, tell)),
    () => secondsLeft(until),
  );

/** For what changes when a countdown ends: its component is drawn only then. */
export const useHasRunOut = (until: number) =>
  useSyncExternalStore(
    (tell) => onEachSecond(until, tell),
    () => secondsLeft(until) === 0,
  );
