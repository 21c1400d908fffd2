import { View } from 'react-native';
import { VerifiedIcon } from '../icons/VerifiedIcon';
import type { Theme } from '../theme/palettes';

interface VerifiedBadgeProps {
  size: number;
  /** How far it stands out of the corner. */
  offset: number;
  corner?: 'left' | 'right';
  theme: Theme;
}

/** At a lower corner of the picture of an asset that the app vouches for. */
export function VerifiedBadge({ size, offset, corner = 'right', theme }: VerifiedBadgeProps) {
  return (
    <View
      style={{
        position: 'absolute',
        bottom: -offset,
        [corner]: -offset,
        borderRadius: size / 2,
        backgroundColor: theme.surfaceOnBg,
      }}
    >
      <VerifiedIcon size={size} />
    </View>
  );
}
