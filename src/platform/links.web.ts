const listeners = new Set<(link: string) => void>();

/** The parameter `link` of the page's address. It is taken out, so that a reload doesn't bring it again. */
export function takeLaunchLink(): string | null {
  const link = new URL(location.href).searchParams.get('link');
  if (link === null) return null;
  // On a wide screen the app runs in a frame, which gets its address from the window around it.
  for (const { location, history } of window.frameElement ? [window, window.parent] : [window]) {
    const address = new URL(location.href);
    address.searchParams.delete('link');
    history.replaceState(history.state, '', address);
  }
  return link;
}

export function onLink(listener: (link: string) => void): void {
  listeners.add(listener);
}

/** What a tap on a link in another app would do. */
export function openLink(link: string): void {
  for (const listener of listeners) listener(link);
}
