/*
 * Shows a card whose body unfolds and folds under a header that can be pressed. A press starts one
 * shared progress from 0 to 1 or back, and both the chevron's turn and the body's height are
 * worked out from it. The body is mounted before it unfolds and removed after it has folded, so
 * its children lose their state at each closing.
 */
import { memo, type ReactNode, useState } from 'react';
import { type StyleProp, StyleSheet, Text, type TextStyle, View, type ViewStyle } from 'react-native';
import Animated, { useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import { Icon } from '../icons/Icon';
import { useTheme } from '../theme/ThemeProvider';
import { ItemDivider } from './ItemDivider';
import { Press } from './Press';

interface ItemCollapsibleProps {
  /** Above the title, and pressed with it. */
  intro?: ReactNode;
  title?: string;
  /** Drawn in place of the title. */
  titleComponent?: ReactNode;
  titleStyle?: StyleProp<TextStyle>;
  hideDivider?: boolean;
  style?: StyleProp<ViewStyle>;
  children?: ReactNode;
}

export const ItemCollapsible = memo(function ItemCollapsible(props: ItemCollapsibleProps) {
  const { intro, title, titleComponent, titleStyle, hideDivider, style, children } = props;
  const theme = useTheme();
  const [isOpen, setOpen] = useState(false);
  // Outlasts `isOpen` until the body has folded away. What is hidden must be out of the keyboard's reach.
  const [hasBody, setHasBody] = useState(false);
  const progress = useSharedValue(0);
  // The natural height of the body, set by its layout. It is 0 until the first measurement, so
  // nothing shows before that; later changes of the content move an open card along.
  const bodyHeight = useSharedValue(0);

  const toggle = () => {
    // Kept in a constant so that the callback below knows which way its own run went.
    const open = !isOpen;
    setOpen(open);
    if (open) setHasBody(true);
    progress.set(
      withTiming(open ? 1 : 0, { duration: 150 }, (isDone) => {
        'worklet';
        // A press during folding cancels that run, which then ends with `isDone` false, so the
        // body that is opening again isn't removed. The callback runs on the UI thread and has to
        // hand the state change back.
        if (isDone && !open) scheduleOnRN(setHasBody, false);
      }),
    );
  };

  const chevronStyle = useAnimatedStyle(() => ({ transform: [{ rotate: `${-180 * progress.get()}deg` }] }), [progress]);
  // For a body 200 high, a progress of 0.5 gives 100.
  const bodyStyle = useAnimatedStyle(() => ({ height: progress.get() * bodyHeight.get() }), [progress, bodyHeight]);

  return (
    <View style={[styles.card, { backgroundColor: theme.surfaceOnElevation }, style]}>
      <Press role="button" expanded={isOpen} onPress={toggle} style={styles.top}>
        {intro}
        <View style={styles.header}>
          {titleComponent ??
            (title ? <Text style={[styles.title, { color: theme.textPrimary }, titleStyle]}>{title}</Text> : null)}
          <View style={styles.spacer} />
          <Animated.View style={[styles.circle, { backgroundColor: theme.divider }, chevronStyle]}>
            <Icon name="chevronDown" size={12} color={theme.textPrimary} />
          </Animated.View>
        </View>
      </Press>
      {hasBody ? (
        <Animated.View style={[styles.body, bodyStyle]}>
          <View style={styles.measured} onLayout={({ nativeEvent }) => bodyHeight.set(nativeEvent.layout.height)}>
            {hideDivider ? null : <ItemDivider marginHorizontal={0} />}
            {children}
          </View>
        </Animated.View>
      ) : null}
    </View>
  );
});

/**
 * `measured` is absolute so that it keeps its full height inside the clipped `body`. In the normal
 * flow, the height being animated could affect the one being measured.
 */
const styles = StyleSheet.create({
  card: { padding: 20, borderRadius: 20 },
  top: { gap: 8 },
  header: { flexDirection: 'row', alignItems: 'center' },
  title: { flexShrink: 1, fontSize: 16, fontWeight: '400' },
  spacer: { flexGrow: 1, minWidth: 8 },
  circle: { width: 32, height: 32, borderRadius: 16, alignItems: 'center', justifyContent: 'center' },
  body: { overflow: 'hidden' },
  measured: { position: 'absolute', top: 0, left: 0, right: 0 },
});
