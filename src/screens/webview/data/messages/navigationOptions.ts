/*
 * Lays a page's change over the view's options; type is taken off first, or it would end up among
 * them as an option.
 */
import type { NavigationOptions } from '@/navigation/params/webview';

export type SetNavigationOptionsAction =
  | { type: 'setBackPolicy'; backPolicy: string }
  | { type: 'setShowKeyboardAccessoryView'; showKAV: boolean }
  | { type: 'setLockScroll'; lockScroll: boolean };

export const reduceNavigationOptions = (
  options: NavigationOptions,
  { type: _, ...change }: SetNavigationOptionsAction,
): NavigationOptions => ({ ...options, ...change });
