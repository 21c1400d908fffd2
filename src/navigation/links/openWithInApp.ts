import { openOutside } from '@/core/links/openOutside';
import { isWebUrl, parseUrl } from '@/core/links/urls';
import { errorText } from '@/core/log';
import { openBrowserSheet } from '@/platform/browserSheet';
import { showAlert } from '@/ui/feedback/showAlert';

/** The app's way to show a web page: in a browser sheet. Any other link goes to the system. Never raises. */
export async function openWithInApp(text: string): Promise<void> {
  const url = parseUrl(text);
  try {
    if (url && isWebUrl(url)) await openBrowserSheet(url.href);
    else await openOutside(text);
  } catch (error) {
    showAlert(errorText(error));
  }
}
