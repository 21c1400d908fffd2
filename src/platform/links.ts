import { requireNativeModule } from 'expo';
import { clearInitialURL, getLinkingURL } from 'expo-linking';

/** The link that started the app. It is given once: the system would name it again after a reload of the code. */
export function takeLaunchLink(): string | null {
  const link = getLinkingURL();
  clearInitialURL();
  return link;
}

/**
 * Hears every link that opens the app while it runs. The library's "url" event would miss one on Android that starts a new
 * activity in a living process, as after leaving with the back key; this event it offers only as a hook.
 */
export function onLink(listener: (link: string) => void): void {
  requireNativeModule('ExpoLinking').addListener('onURLReceived', ({ url }: { url: string }) => {
    clearInitialURL();
    listener(url);
  });
}
