import { addScreenshotListener, allowScreenCaptureAsync, preventScreenCaptureAsync } from 'expo-screen-capture';
import { isAndroid } from './os';

/**
 * Keeps the app out of screenshots and the task switcher's pictures, until all who asked for it have called it off. Only
 * Android offers it.
 */
export async function toggleSecureScreen(on = true, asker = 'screen'): Promise<void> {
  if (!isAndroid) return;
  await (on ? preventScreenCaptureAsync(asker) : allowScreenCaptureAsync(asker));
}

/**
 * Runs whenever the user has taken a screenshot of the app. Returns the end of that. Never on Android 13 and older, which
 * tell only apps that may read the user's pictures: we don't ask for that.
 */
export function onScreenshot(listener: () => void): () => void {
  const subscription = addScreenshotListener(listener);
  return () => subscription.remove();
}
