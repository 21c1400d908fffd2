import { openOutside } from '@/core/links/openOutside';
import { isWebUrl, parseUrl } from '@/core/links/urls';
import { errorText } from '@/core/log';
import { openBrowserSheet } from '@/platform/browserSheet';
import { showAlert } from '@/ui/feedback/showAlert';

/**
 * The app's way to show a web page: in a browser sheet. Any other link goes to the system. Never raises; false when nothing
 * has opened, and the user doesn't know it yet.
 */
export async function openWithInApp(text: string): Promise<boolean> {
  const url = parseUrl(text);
  try {
    if (!url || !isWebUrl(url)) return openOutside(text);
    await openBrowserSheet(url.href);
  } catch (error) {
    showAlert(errorText(error));
  }
  return true;
}
