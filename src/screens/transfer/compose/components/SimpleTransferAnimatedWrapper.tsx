import { type ReactNode, useEffect } from 'react';
import { StyleSheet } from 'react-native';
import Animated, {
  Easing,
  interpolate,
  type SharedValue,
  useAnimatedStyle,
  useSharedValue,
  withTiming,
} from 'react-native-reanimated';
import { outOfReach } from '@/ui/components/outOfReach';
import { WithDelay } from '@/ui/components/WithDelay';
import { SelectedInput } from '../data/selectedInput';

interface WrapperProps {
  /** None for a section that can't be selected. It comes and goes at once. */
  section?: SelectedInput;
  selected: SelectedInput | null;
  scrollOffsetSv: SharedValue<number>;
  /** In milliseconds, before its content first shows. */
  delay: number;
  children: ReactNode;
}

const HIDDEN = 0;
const IN_PLACE = 1;
const ON_TOP = 2;
const motion = { duration: 300, easing: Easing.bezier(0.25, 0.1, 0.25, 1) };

/** The selected section slides to the top, clear of the keyboard, while the others fade where they are. */
export function SimpleTransferAnimatedWrapper({ section, selected, scrollOffsetSv, delay, children }: WrapperProps) {
  const place = selected === null ? IN_PLACE : selected === section ? ON_TOP : HIDDEN;
  // The recipient's lists take the room of the others, and scroll.
  const isAddress = selected === SelectedInput.ADDRESS;
  const position = useSharedValue(place);
  const offset = useSharedValue(0);
  useEffect(() => {
    position.set(section === undefined ? place : withTiming(place, motion));
  }, [position, place, section]);

  const moving = useAnimatedStyle(() => {
    const shift = section === SelectedInput.ADDRESS ? 0 : scrollOffsetSv.get() - offset.get();
    return {
      opacity: interpolate(position.get(), [HIDDEN, IN_PLACE], [0, 1], 'clamp'),
      transform: [{ translateY: interpolate(position.get(), [IN_PLACE, ON_TOP], [0, shift], 'clamp') }],
    };
  }, [position, offset, scrollOffsetSv, section]);

  return (
    <Animated.View
      onLayout={({ nativeEvent }) => offset.set(nativeEvent.layout.y)}
      style={[place === HIDDEN && isAddress && styles.collapsed, place === ON_TOP && styles.above, moving]}
      {...outOfReach(place === HIDDEN)}
    >
      {delay > 0 ? <WithDelay delay={delay}>{children}</WithDelay> : children}
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  collapsed: { height: 0, overflow: 'hidden' },
  // The padding has it measured anew: a browser reports changes of size, not of place.
  above: { zIndex: 1, paddingBottom: 1 },
});
