/*
 * Lets a page restyle the phone's status bar. The action is read from the call, the value is the
 * first of its arguments, and it reaches `StatusBar` once it has passed its check.
 */
import { warn } from '@/core/log';
import { isAndroid } from '@/platform/os';
import { actionOf, colorSchema, type PageCall } from './pageCall';

export interface StatusBar {
  /** Of its text and icons. */
  setStyle(style: 'dark' | 'light'): void;
  setBackgroundColor(color: string): void;
}

/** For the names that begin with "status-bar.". */
export function processStatusBarMessage(call: PageCall, statusBar: StatusBar): boolean {
  const value: unknown = Array.isArray(call.data.args) ? call.data.args[0] : undefined;
  const action = actionOf(call);
  if (action === 'setStatusBarStyle') {
    if (value === 'dark' || value === 'light') statusBar.setStyle(value);
    else warn('Invalid status bar style');
  } else if (action === 'setStatusBarBackgroundColor') {
    // A color that fails the schema is dropped without a warning, and a good one has no effect off
    // Android.
    const color = colorSchema.safeParse(value).data;
    if (color && isAndroid) statusBar.setBackgroundColor(color);
  } else warn('Invalid status bar action type');
  return true;
}
