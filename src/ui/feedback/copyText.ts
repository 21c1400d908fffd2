import { setStringAsync } from 'expo-clipboard';
import { NotificationFeedbackType, notificationAsync } from 'expo-haptics';
import { warn } from '@/core/log';

/** Puts the text on the clipboard, with a tick that can be felt. */
export function copyText(text: string): void {
  notificationAsync(NotificationFeedbackType.Success).catch(() => {});
  setStringAsync(text).catch(() => warn('The clipboard took no text'));
}
