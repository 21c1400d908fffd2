import { type RefObject, useEffect, useState } from 'react';
import { type HostInstance, Keyboard } from 'react-native';
import { isIos } from '@/platform/os';

/** How much of a view the keyboard covers from below, wherever in the window that view lies. */
export function useKeyboardOverlap(view: RefObject<HostInstance | null>): number {
  const [overlap, setOverlap] = useState(0);
  useEffect(() => {
    const subscriptions = [
      Keyboard.addListener(isIos ? 'keyboardWillShow' : 'keyboardDidShow', ({ endCoordinates }) => {
        view.current?.measureInWindow((_left, top, _width, height) => {
          setOverlap(Math.max(0, top + height - endCoordinates.screenY));
        });
      }),
      Keyboard.addListener(isIos ? 'keyboardWillHide' : 'keyboardDidHide', () => setOverlap(0)),
    ];
    return () => {
      for (const subscription of subscriptions) subscription.remove();
    };
  }, [view]);
  return overlap;
}
