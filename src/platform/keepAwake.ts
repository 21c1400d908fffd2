import { activateKeepAwakeAsync, deactivateKeepAwake } from 'expo-keep-awake';

/** Keeps the display lit until the returned function runs. */
export function keepAwake(tag: string): () => void {
  // Browsers refuse in a hidden tab, and can't release what they haven't granted yet.
  const granted = activateKeepAwakeAsync(tag);
  granted.catch(() => {});
  return () => {
    granted.then(() => deactivateKeepAwake(tag)).catch(() => {});
  };
}
