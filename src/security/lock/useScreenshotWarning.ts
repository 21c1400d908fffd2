import { useEffect } from 'react';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { onScreenshot } from '@/platform/screenCapture';

/** Opens a warning over the screen at every screenshot, for as long as secret words can be seen there. */
export function useScreenshotWarning(hasSecrets = true): void {
  const { navigateScreenCapture } = useTypedNavigation();
  useEffect(() => (hasSecrets ? onScreenshot(navigateScreenCapture) : undefined), [hasSecrets, navigateScreenCapture]);
}
