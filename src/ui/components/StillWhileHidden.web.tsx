import { type ReactNode, useEffect, useRef, useState } from 'react';
import { flushSync } from 'react-dom';
import { Animated, type HostInstance, type ScrollViewProps, StyleSheet, View } from 'react-native';
import { Freeze } from './Freeze';

/**
 * A browser takes a covered screen out of the layout. A list that measured its rows then would find them all 0 high,
 * mount every one and lose its place.
 */
export function StillWhileHidden({ children }: { children: ReactNode }) {
  const box = useRef<HostInstance>(null);
  const [isHidden, setHidden] = useState(false);
  useEffect(() => {
    const element = box.current as unknown as HTMLElement;
    // At once: the list hears of it in the next turn.
    const observer = new ResizeObserver(() => flushSync(() => setHidden(element.offsetParent === null)));
    observer.observe(element);
    return () => observer.disconnect();
  }, []);
  return (
    <View ref={box} style={styles.fill}>
      <Freeze freeze={isHidden}>{children}</Freeze>
    </View>
  );
}

/**
 * The end of a move is reported 100 ms later. Whoever has opened another screen by then would have the list at its top, since
 * that is where anything without a layout stands. The animated view hears of each step of a move, and rows are drawn in time.
 */
export const renderStillScroll = ({ onScroll, ...props }: ScrollViewProps) => (
  <Animated.ScrollView
    {...props}
    onScroll={(event) => event.nativeEvent.layoutMeasurement.height > 0 && onScroll?.(event)}
  />
);

const styles = StyleSheet.create({ fill: { flex: 1 } });
