import { addScreenshotListener, allowScreenCaptureAsync, preventScreenCaptureAsync } from 'expo-screen-capture';
import { isAndroid } from './os';

/** Keeps the app out of screenshots and the task switcher's pictures. Only Android offers it. */
export async function toggleSecureScreen(on = true): Promise<void> {
  if (!isAndroid) return;
  await (on ? preventScreenCaptureAsync() : allowScreenCaptureAsync());
}

/** Runs whenever the user has taken a screenshot of the app. Returns the end of that. */
export function onScreenshot(listener: () => void): () => void {
  const subscription = addScreenshotListener(listener);
  return () => subscription.remove();
}
