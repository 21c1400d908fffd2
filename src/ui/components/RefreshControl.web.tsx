import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { type HostInstance, StyleSheet, View } from 'react-native';
import Animated, { useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';
import { useTheme } from '../theme/ThemeProvider';
import { ReAnimatedCircularProgress } from './ReAnimatedCircularProgress';
import type { RefreshControlProps } from './RefreshControl';

/** How far a finger pulls the list before letting go of it refreshes. */
const PULL = 140;
const SIZE = 36;
/** How far its lower edge comes down; as far as on Android. */
const WAY = 64;

/**
 * The browser toolkit draws nothing here. The list is a child, as on Android: the mark comes down over it and turns for
 * as long as `refreshing` is set.
 */
export function RefreshControl(props: RefreshControlProps) {
  const { refreshing, onRefresh, enabled = true, progressViewOffset = 0, style, children } = props;
  const theme = useTheme();
  const box = useRef<HostInstance>(null);
  /** 0 out of sight, 1 where it turns. */
  const place = useSharedValue(refreshing ? 1 : 0);
  const [pulls, setPulls] = useState(0);
  // Most lists are never pulled, so the mark is made when it is first needed.
  const [hasMark, setHasMark] = useState(refreshing);
  if (refreshing && !hasMark) setHasMark(true);

  const follow = useEffectEvent((pulled: number) => {
    if (!enabled || refreshing) return;
    if (pulled > 0) setHasMark(true);
    place.set(Math.min(1, pulled / PULL));
  });
  const letGo = useEffectEvent(() => {
    if (!enabled || refreshing || place.get() === 0) return;
    if (place.get() >= 1) onRefresh?.();
    setPulls((count) => count + 1);
  });
  // Also after a pull that refreshed nothing.
  // biome-ignore lint/correctness/useExhaustiveDependencies: see above
  useEffect(() => {
    place.set(withTiming(refreshing ? 1 : 0, { duration: 200 }));
  }, [refreshing, pulls, place]);

  useEffect(() => followPulls(box.current as unknown as HTMLElement, follow, letGo), []);

  const markStyle = useAnimatedStyle(() => {
    const part = place.get();
    return {
      display: part === 0 ? 'none' : 'flex',
      opacity: Math.min(1, part * 2),
      transform: [{ translateY: progressViewOffset + part * WAY - SIZE }, { rotate: `${part * 270}deg` }],
    };
  }, [place, progressViewOffset]);

  return (
    <View ref={box} style={style}>
      {children}
      {hasMark ? (
        <Animated.View style={[styles.mark, markStyle]}>
          <View role="progressbar" style={[styles.disc, { backgroundColor: theme.elevation }]}>
            <ReAnimatedCircularProgress
              size={18}
              strokeWidth={2.5}
              color={theme.accent}
              progress={0.75}
              infiniteRotate={refreshing}
            />
          </View>
        </Animated.View>
      ) : null}
    </View>
  );
}

/**
 * Tells how far the list in the box is being pulled down beyond its upper end. Touch events go on while the browser
 * scrolls, where it cancels pointer events; and passive ones don't hold it up.
 */
function followPulls(box: HTMLElement, follow: (pulled: number) => void, letGo: () => void): () => void {
  const list = box.firstElementChild as HTMLElement;
  // Else the browser would reload the page.
  list.style.overscrollBehaviorY = 'contain';
  let start: number | null = null;

  const move = (y: number) => {
    if (list.scrollTop > 0) start = null;
    else start ??= y;
    follow(start === null ? 0 : Math.max(0, y - start));
  };
  const end = () => {
    start = null;
    letGo();
  };
  const listeners = {
    touchstart: ({ touches }: TouchEvent) => move(touches[0]!.clientY),
    touchmove: ({ touches }: TouchEvent) => move(touches[0]!.clientY),
    touchend: end,
    touchcancel: end,
  };
  const all = Object.entries(listeners) as [string, EventListener][];
  for (const [name, listener] of all) box.addEventListener(name, listener, { passive: true });
  return () => {
    for (const [name, listener] of all) box.removeEventListener(name, listener);
  };
}

const styles = StyleSheet.create({
  mark: { position: 'absolute', top: 0, left: 0, right: 0, alignItems: 'center', pointerEvents: 'none' },
  disc: {
    width: SIZE,
    height: SIZE,
    borderRadius: SIZE / 2,
    alignItems: 'center',
    justifyContent: 'center',
    boxShadow: '0 1px 6px rgba(0, 0, 0, 0.25)',
  },
});
