import { memo } from 'react';
import { type StyleProp, StyleSheet, type ViewStyle } from 'react-native';
import Svg, { Path } from 'react-native-svg';
import { type IconName, iconPaths } from './paths';

interface IconProps {
  name: IconName;
  color: string;
  size?: number;
  /** For an outline that is closed, such as the star. */
  isFilled?: boolean;
  style?: StyleProp<ViewStyle>;
}

/** Silent for screen readers: the control around it has the name. */
export const Icon = memo(function Icon({ name, color, size = 24, isFilled, style }: IconProps) {
  return (
    <Svg
      width={size}
      height={size}
      viewBox="0 0 24 24"
      fill={isFilled ? color : 'none'}
      style={[styles.icon, style]}
      aria-hidden
    >
      <Path d={iconPaths[name]} stroke={color} strokeWidth={2} strokeLinecap="round" strokeLinejoin="round" />
    </Svg>
  );
});

// A browser would squeeze it beside a long text.
const styles = StyleSheet.create({ icon: { flexShrink: 0 } });
