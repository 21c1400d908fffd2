/*
 * Copies the app's foreground or background status into React state, so a component that uses the
 * hook draws again when it changes.
 */
import { useEffect, useState } from 'react';
import { AppState, type AppStateStatus } from 'react-native';

/** "active" while the app is in the foreground. */
export function useAppVisible(): AppStateStatus {
  const [state, setState] = useState(AppState.currentState as AppStateStatus);
  useEffect(() => {
    const subscription = AppState.addEventListener('change', setState);
    return () => subscription.remove();
  }, []);
  return state;
}
