import { type After, after as realAfter } from '@/core/calls/after';

const PAUSE_MS = 3000;

/** The card that counts as current at an offset: the next one, once the list has moved 64 towards it. */
export function cardAt(offset: number, cardWidth: number): number {
  'worklet';
  return 1 + Math.floor((offset - 64) / cardWidth);
}

/** Moves a carousel on, once, some time after each change of its current card. */
export function createAutoAdvance(after: After = realAfter) {
  let index = 0;
  let isDragging = false;
  let advance: (() => void) | undefined;
  let cancel: (() => void) | undefined;

  const wait = () => {
    cancel?.();
    cancel = advance && after(PAUSE_MS, advance);
  };

  return {
    /** Runs until the function that it gives is called. */
    start(count: number, scrollTo: (index: number) => void): () => void {
      advance = () => {
        if (!isDragging) scrollTo(index < count - 1 ? index + 1 : 0);
      };
      wait();
      return () => {
        advance = undefined;
        wait();
      };
    },
    setIndex(current: number): void {
      if (current === index) return;
      index = current;
      wait();
    },
    beginDrag(): void {
      isDragging = true;
    },
    endDrag(): void {
      isDragging = false;
    },
  };
}
