import { useEffect, useEffectEvent } from 'react';
import { onBackKey } from '@/platform/backKey';
import { isAndroid } from '@/platform/os';
import type { BaseNavigation } from './navigate';
import { useTypedNavigation } from './typedNavigation';

/** Of each screen, the newest last. */
const handlers = new WeakMap<BaseNavigation, (() => void)[]>();

/**
 * Android's back key runs the handler, if there is one, instead of closing the screen. Of several on one screen the
 * newest gets the key: it belongs to what lies on top.
 */
export function useBackKey(handler: (() => void) | undefined) {
  const { base } = useTypedNavigation();
  const back = useEffectEvent(() => handler?.());
  const isHandled = handler !== undefined;
  useEffect(() => {
    if (!isAndroid || !isHandled) return;
    let isInHandler = false;
    const handle = () => {
      isInHandler = true;
      back();
      isInHandler = false;
    };
    handlers.set(base, [...(handlers.get(base) ?? []), handle]);

    const stopListening = base.addListener('beforeRemove', (event) => {
      // Whoever rebuilds the stack means it, and the handler itself may close the screen.
      if (isInHandler || handlers.get(base)?.at(-1) !== handle || !backActions.has(event.data.action.type)) return;
      event.preventDefault();
      handle();
    });
    // Nothing is removed where this screen is the only one: the key would leave the app.
    const stopKey = onBackKey(() => {
      if (base.canGoBack()) return false;
      handle();
      return true;
    });
    return () => {
      handlers.set(base, handlers.get(base)?.filter((other) => other !== handle) ?? []);
      stopListening();
      stopKey();
    };
  }, [base, isHandled]);
}

const backActions: ReadonlySet<string> = new Set(['GO_BACK', 'POP']);
