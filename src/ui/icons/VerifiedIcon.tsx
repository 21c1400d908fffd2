import { memo } from 'react';
import type { StyleProp, ViewStyle } from 'react-native';
import Svg, { Path } from 'react-native-svg';

interface VerifiedIconProps {
  size: number;
  style?: StyleProp<ViewStyle>;
}

/** The mark of an address or a token that the app vouches for. It has its own colours in both palettes. */
export const VerifiedIcon = memo(function VerifiedIcon({ size, style }: VerifiedIconProps) {
  return (
    <Svg width={size} height={size} viewBox="0 0 24 24" fill="none" style={[{ flexShrink: 0 }, style]} aria-hidden>
      <Path
        d="M15.4 3.7a3.9 3.9 0 0 1 4.9 4.9a3.9 3.9 0 0 1 0 6.8a3.9 3.9 0 0 1-4.9 4.9a3.9 3.9 0 0 1-6.8 0a3.9 3.9 0 0 1-4.9-4.9a3.9 3.9 0 0 1 0-6.8a3.9 3.9 0 0 1 4.9-4.9a3.9 3.9 0 0 1 6.8 0z"
        fill="#3D7BF0"
      />
      <Path
        d="M8 12.2l2.8 2.8L16 9.6"
        stroke="#FFFFFF"
        strokeWidth={2.2}
        strokeLinecap="round"
        strokeLinejoin="round"
      />
    </Svg>
  );
});
