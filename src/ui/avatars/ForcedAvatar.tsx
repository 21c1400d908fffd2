import { memo } from 'react';
import type { ForcedAvatarType } from '@/sync/forcedAvatar';
import { useTheme } from '../theme/ThemeProvider';
import { Avatar, type AvatarBadgeProps } from './Avatar';

interface ForcedAvatarProps {
  type: ForcedAvatarType;
  size: number;
  hideVerifIcon?: boolean;
  icProps?: AvatarBadgeProps;
  borderColor?: string;
  borderWidth?: number;
}

/** The picture of a known service. */
export const ForcedAvatar = memo(function ForcedAvatar({ type, borderWidth = 0, ...rest }: ForcedAvatarProps) {
  return <Avatar id={type} theme={useTheme()} hashColor borderWidth={borderWidth} {...rest} />;
});
