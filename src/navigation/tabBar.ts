import { BottomTabBarHeightContext } from '@react-navigation/bottom-tabs';
import { use } from 'react';
import { isIos } from '@/platform/os';

/** How much of a tab's lower end the tab bar covers. On Android it stands below the content. */
export const useTabBarOverlap = (): number => {
  const height = use(BottomTabBarHeightContext) ?? 0;
  return isIos ? height : 0;
};

/** Where toasts stand above the tab bar. */
export const useToastMargin = (): number => 16 + useTabBarOverlap();
