import { useEffect } from 'react';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { onScreenshot } from '@/platform/screenCapture';
import { useShownSecrets } from './shownSecrets';

/** Opens a warning over the screen at every screenshot, for as long as secret words can be seen there. */
export function useScreenshotWarning(hasSecrets = true): void {
  const { navigateScreenCapture } = useTypedNavigation();
  useShownSecrets(hasSecrets);
  useEffect(() => (hasSecrets ? onScreenshot(navigateScreenCapture) : undefined), [hasSecrets, navigateScreenCapture]);
}
