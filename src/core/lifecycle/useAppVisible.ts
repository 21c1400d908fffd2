import { useSyncExternalStore } from 'react';
import { AppState, type AppStateStatus } from 'react-native';

function subscribe(listener: () => void): () => void {
  const subscription = AppState.addEventListener('change', listener);
  return () => subscription.remove();
}

/** "active" while the app is in the foreground. */
export const useAppVisible = (): AppStateStatus =>
  useSyncExternalStore(subscribe, () => AppState.currentState as AppStateStatus);
