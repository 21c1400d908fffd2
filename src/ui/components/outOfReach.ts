import { isWeb } from '@/platform/os';

/** For a view that stays in place unseen: no touch, no focus and no screen reader gets in. */
export const outOfReach = (isHidden: boolean) =>
  isWeb
    ? { inert: isHidden, 'aria-hidden': isHidden }
    : ({ 'aria-hidden': isHidden, pointerEvents: isHidden ? 'none' : 'auto' } as const);
