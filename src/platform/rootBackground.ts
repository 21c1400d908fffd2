import { setBackgroundColorAsync } from 'expo-system-ui';

/** Colours the view behind the whole app, seen while a keyboard or a screen moves; null gives it back to the system. */
export function setRootBackground(color: string | null) {
  // Nothing depends on it: a view that is gone by now refuses the colour.
  setBackgroundColorAsync(color).catch(() => {});
}
