import { openBrowserAsync, WebBrowserPresentationStyle } from 'expo-web-browser';
import { isAndroid } from './os';

/** Shows a web page in the system's browser sheet, over the app. Raises when that fails. */
export async function openBrowserSheet(url: string): Promise<void> {
  await openBrowserAsync(url, {
    presentationStyle: WebBrowserPresentationStyle.PAGE_SHEET,
    dismissButtonStyle: 'cancel',
    readerMode: false,
    enableBarCollapsing: isAndroid,
    showTitle: true,
    secondaryToolbarColor: '#000000',
    enableDefaultShareMenuItem: true,
  });
}
