import { useSyncExternalStore } from 'react';
import { Appearance } from 'react-native';

export type ColorScheme = 'light' | 'dark';

/** The system's colour scheme at this moment. */
export const getColorScheme = (): ColorScheme => (Appearance.getColorScheme() === 'dark' ? 'dark' : 'light');

let known = getColorScheme();
const listeners = new Set<() => void>();

/** Takes the system's scheme again: no change is reported while an app is in the background. */
export function forceThemeUpdate() {
  known = getColorScheme();
  for (const listener of listeners) listener();
}

export function checkThemeChange() {
  if (getColorScheme() !== known) forceThemeUpdate();
}

function subscribe(listener: () => void) {
  listeners.add(listener);
  const system = Appearance.addChangeListener(checkThemeChange);
  return () => {
    listeners.delete(listener);
    system.remove();
  };
}

export const useColorScheme = () => useSyncExternalStore(subscribe, () => known);
