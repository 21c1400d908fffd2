import { Children, isValidElement, type ReactNode, useEffect, useEffectEvent, useState } from 'react';
import type { StyleProp, ViewStyle } from 'react-native';
import Animated, {
  type EntryOrExitLayoutType,
  useAnimatedStyle,
  useSharedValue,
  withSequence,
  withTiming,
} from 'react-native-reanimated';
import { after } from '@/core/calls/after';

const FADE_MS = 300;
const CLOSE_MS = 200;

interface PlaceProps {
  entering?: EntryOrExitLayoutType;
  /** The space to what stands around it, which closes with it. */
  gap?: number;
  style?: StyleProp<ViewStyle>;
  /** Gets where a child stands, each time that changes. Phones alone tell. */
  onMove?: (top: number) => void;
  children: ReactNode;
}

/**
 * Gives each child a place of its own. One that is left out fades there as it was last drawn, and only then its place closes:
 * so nothing is ever drawn over what stays. Without children it draws nothing.
 */
export function Places({ children, ...looks }: PlaceProps) {
  const present = new Map(Children.toArray(children).flatMap((one) => (isValidElement(one) ? [[one.key, one]] : [])));
  const [known, setKnown] = useState(() => [...present.keys()]);
  const keys = withLeaving(known, [...present.keys()]);
  if (keys.join() !== known.join()) setKnown(keys);
  return keys.map((key) => (
    <Place key={key} {...looks} onGone={() => setKnown((all) => all.filter((other) => other !== key))}>
      {present.get(key)}
    </Place>
  ));
}

/** The present ones, and each that has left behind the one that it followed. */
function withLeaving<Key>(before: Key[], present: Key[]): Key[] {
  const all = [...present];
  for (const [index, key] of before.entries()) {
    if (!all.includes(key)) all.splice(all.indexOf(before[index - 1]!) + 1, 0, key);
  }
  return all;
}

function Place({ entering, gap = 0, style, onMove, children, onGone }: PlaceProps & { onGone: () => void }) {
  const [drawn, setDrawn] = useState(children);
  if (children && children !== drawn) setDrawn(children);
  const isLeaving = !children;
  const height = useSharedValue(0);
  /** It fades up to 1, and closes up to 2. */
  const progress = useSharedValue(0);

  const tellGone = useEffectEvent(onGone);
  useEffect(() => {
    if (!isLeaving) return;
    progress.set(withSequence(withTiming(1, { duration: FADE_MS }), withTiming(2, { duration: CLOSE_MS })));
    const cancel = after(FADE_MS + CLOSE_MS, tellGone);
    return () => {
      cancel();
      progress.set(0);
    };
  }, [isLeaving, progress]);

  const fading = useAnimatedStyle(() => ({ opacity: 1 - Math.min(progress.value, 1) }));
  const closing = useAnimatedStyle(() => {
    const closed = Math.max(progress.value - 1, 0);
    return isLeaving
      ? { height: height.value * (1 - closed), marginBottom: -gap * closed }
      : { height: 'auto', marginBottom: 0 };
  });
  return (
    <Animated.View
      entering={entering}
      pointerEvents={isLeaving ? 'none' : 'auto'}
      aria-hidden={isLeaving}
      onLayout={({ nativeEvent: { layout } }) => {
        if (!isLeaving) height.set(layout.height);
        onMove?.(layout.y);
      }}
      style={[style, closing]}
    >
      <Animated.View style={fading}>{drawn}</Animated.View>
    </Animated.View>
  );
}
