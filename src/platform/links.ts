import { addEventListener, clearInitialURL, getLinkingURL } from 'expo-linking';

/** The link that started the app. It is given once: the system would name it again after a reload of the code. */
export function takeLaunchLink(): string | null {
  const link = getLinkingURL();
  clearInitialURL();
  return link;
}

/** Hears every link that opens the app while it runs. */
export function onLink(listener: (link: string) => void): void {
  addEventListener('url', ({ url }) => {
    clearInitialURL();
    listener(url);
  });
}
