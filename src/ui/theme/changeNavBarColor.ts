import { navigationBar } from '@/platform/navigationBar';
import { isAndroid } from '@/platform/os';

/** Suits the system navigation bar to a background colour; iOS has none. */
export function changeNavBarColor(color: string, light = false, animated = true) {
  if (!isAndroid) return;
  if (!navigationBar) throw new Error('NavBarColor unavalible');
  navigationBar.changeNavigationBarColor(color, light, animated);
}
