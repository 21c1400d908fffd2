import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { Icon } from './Icon';
import type { IconName } from './paths';

interface DottedIconProps {
  name: IconName;
  color: string;
  dotColor: string;
  /** The colour behind the icon, so that the dot stands off from its lines. */
  borderColor: string;
  size?: number;
  style?: StyleProp<ViewStyle>;
}

/** An icon with a dot at its upper right: something waits there. */
export function DottedIcon({ name, color, dotColor, borderColor, size = 24, style }: DottedIconProps) {
  return (
    <View style={style}>
      <Icon name={name} color={color} size={size} />
      <View style={[styles.dot, { backgroundColor: dotColor, borderColor }]} />
    </View>
  );
}

const styles = StyleSheet.create({
  dot: { position: 'absolute', top: -2, right: -2, width: 12, height: 12, borderRadius: 6, borderWidth: 2 },
});
