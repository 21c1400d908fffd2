/** A browser can't keep a page out of screenshots. */
export async function toggleSecureScreen(_on = true, _asker?: string): Promise<void> {}

/** Browsers don't tell: tests send the window this event. */
const EVENT = 'quillon:screenshot';

export function onScreenshot(listener: () => void): () => void {
  window.addEventListener(EVENT, listener);
  return () => window.removeEventListener(EVENT, listener);
}
