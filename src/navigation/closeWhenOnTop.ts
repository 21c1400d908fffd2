import type { BaseNavigation } from './navigate';

/** Goes back from a screen that is done, and never from one that has come over it meanwhile. */
export function closeWhenOnTop(navigation: BaseNavigation, close = () => navigation.goBack()): void {
  if (navigation.isFocused()) {
    close();
    return;
  }
  const stop = navigation.addListener('focus', () => {
    stop();
    close();
  });
}
