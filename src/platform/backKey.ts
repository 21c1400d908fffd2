import { BackHandler } from 'react-native';

/** Hears the back key of Android phones. The newest listener comes first, and the first that answers true is the last. */
export function onBackKey(listener: () => boolean): () => void {
  const subscription = BackHandler.addEventListener('hardwareBackPress', listener);
  return () => subscription.remove();
}
