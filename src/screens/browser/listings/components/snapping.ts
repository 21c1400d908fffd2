import { isWeb } from '@/platform/os';

// A browser ignores `snapToInterval` and snaps by these styles, which the toolkit's types don't know.

/** For a horizontal list whose items rest `inset` from its edges. */
export const snappingList = (inset: number): object | null =>
  isWeb ? { scrollSnapType: 'x mandatory', scrollPaddingLeft: inset, scrollPaddingRight: inset } : null;

export const snappingItem: object | null = isWeb ? { scrollSnapAlign: 'start' } : null;
