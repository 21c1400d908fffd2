import { memo } from 'react';
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import Animated from 'react-native-reanimated';
import Svg, { Path } from 'react-native-svg';
import { fullTurn, useEndlessMotion } from './endlessMotion';

interface PendingIconProps {
  /** The colour behind the badge, so that it stands off from the picture it lies on. */
  borderColor: string;
  style?: StyleProp<ViewStyle>;
}

/** The badge of something under way, at the lower right of its parent. */
export const PendingIcon = memo(function PendingIcon({ borderColor, style }: PendingIconProps) {
  const turning = useEndlessMotion(fullTurn, 1500);
  return (
    <Animated.View style={[styles.badge, turning, style]} aria-hidden>
      <View style={[styles.disc, { borderColor }]}>
        <Svg width={10} height={10} viewBox="0 0 10 10" fill="none">
          <Path d="M5 1a4 4 0 1 1-4 4" stroke="white" strokeWidth={1.75} strokeLinecap="round" />
        </Svg>
      </View>
    </Animated.View>
  );
});

const styles = StyleSheet.create({
  badge: { position: 'absolute', right: -2, bottom: -2, width: 20, height: 20 },
  disc: {
    flex: 1,
    borderRadius: 10,
    borderWidth: 2,
    backgroundColor: '#FF9A50',
    alignItems: 'center',
    justifyContent: 'center',
  },
});
