import { setStringAsync } from 'expo-clipboard';
import { NotificationFeedbackType, notificationAsync } from 'expo-haptics';
import { warn } from '@/core/log';

/** Puts the text on the clipboard, with a tick that can be felt. Tells whether the clipboard took it. */
export async function copyText(text: string): Promise<boolean> {
  notificationAsync(NotificationFeedbackType.Success).catch(() => {});
  try {
    return await setStringAsync(text);
  } catch {
    warn('The clipboard took no text');
    return false;
  }
}
