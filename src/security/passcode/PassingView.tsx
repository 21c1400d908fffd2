import { type ComponentProps, useLayoutEffect, useRef } from 'react';
import Animated from 'react-native-reanimated';
import { isWeb } from '@/platform/os';

/** A view that takes no more touches or keys once it is on its way out. Phones see to that by themselves. */
export function PassingView(props: ComponentProps<typeof Animated.View>) {
  const view = useRef<Animated.View>(null);
  useLayoutEffect(() => {
    const element = view.current as unknown as HTMLElement | null;
    // What the browser shows from here on is a copy of the element, laid over its successor.
    return () => {
      if (isWeb && element) element.inert = true;
    };
  }, []);
  return <Animated.View {...props} ref={view} />;
}
