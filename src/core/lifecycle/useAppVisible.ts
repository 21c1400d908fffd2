import { useSyncExternalStore } from 'react';
import { AppState, type AppStateStatus } from 'react-native';

function subscribe(listener: () => void): () => void {
  const subscription = AppState.addEventListener('change', listener);
  return () => subscription.remove();
}

/** "active" while the app is in the foreground. */
export const useAppVisible = (): AppStateStatus =>
  useSyncExternalStore(subscribe, () => AppState.currentState as AppStateStatus);

/** Hears each return from the background, but none from a system prompt over the app. Gives the end of listening. */
export function onReturn(listener: () => void): () => void {
  let isAway = AppState.currentState === 'background';
  return subscribe(() => {
    if (AppState.currentState === 'background') isAway = true;
    if (AppState.currentState !== 'active' || !isAway) return;
    isAway = false;
    listener();
  });
}
