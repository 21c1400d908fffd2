import { useEffect, useEffectEvent } from 'react';
import { isAndroid } from '@/platform/os';
import { useTypedNavigation } from './typedNavigation';

/** Android's back key runs the handler, if there is one, instead of closing the screen. */
export function useBackKey(handler: (() => void) | undefined) {
  const navigation = useTypedNavigation();
  const back = useEffectEvent(() => handler?.());
  const isHandled = handler !== undefined;
  useEffect(() => {
    if (!isAndroid || !isHandled) return;
    let isInHandler = false;
    return navigation.base.addListener('beforeRemove', (event) => {
      // Whoever rebuilds the stack means it, and the handler itself may close the screen.
      if (isInHandler || !backActions.has(event.data.action.type)) return;
      event.preventDefault();
      isInHandler = true;
      back();
      isInHandler = false;
    });
  }, [navigation, isHandled]);
}

const backActions: ReadonlySet<string> = new Set(['GO_BACK', 'POP']);
