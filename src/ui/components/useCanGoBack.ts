import { NavigationContext } from '@react-navigation/native';
import { use, useSyncExternalStore } from 'react';

const never = () => {};

/**
 * Whether there is a screen to go back to; outside the navigator there is none. A screen in a tab's stack may be drawn
 * before its stack knows of it, so drawing alone is not the time to ask.
 */
export function useCanGoBack(): boolean {
  const navigation = use(NavigationContext);
  return useSyncExternalStore(
    (ask) => navigation?.addListener('state', ask) ?? never,
    () => navigation?.canGoBack() ?? false,
  );
}
