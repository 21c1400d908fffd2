import { Image } from 'expo-image';
import { memo } from 'react';
import { StyleSheet, View } from 'react-native';
import type { ForcedAvatarType } from '@/sync/forcedAvatar';
import type { KnownWallets } from '@/sync/knownWallets';
import { Icon } from '../icons/Icon';
import type { Theme } from '../theme/palettes';
import { avatarColors } from './avatarColors';
import { avatarHash } from './avatarHash';

export interface AvatarBadgeProps {
  isOwn?: boolean;
  backgroundColor?: string;
  size?: number;
  borderWidth?: number;
  /** The bottom right corner when absent. */
  position?: 'top' | 'left' | 'right' | 'bottom';
}

export interface AvatarProps {
  /** Decides on picture and colour where nothing else does. */
  id: string;
  size: number;
  theme: Theme;
  /** In friendly form, looked up in `knownWallets`. */
  address?: string;
  knownWallets?: KnownWallets;
  /** Index of the picture that the user chose. */
  hash?: number | null;
  hashColor?: boolean;
  backgroundColor?: string;
  borderColor?: string;
  borderWidth?: number;
  icProps?: AvatarBadgeProps;
  markContact?: boolean;
  verified?: boolean;
  dontShowVerified?: boolean;
  spam?: boolean;
  showSpamBadge?: boolean;
  /** Address of a picture that stands in place of all others. */
  image?: string;
  isLedger?: boolean;
  forcedAvatar?: ForcedAvatarType;
}

export const Avatar = memo(function Avatar(props: AvatarProps) {
  const { id, size, theme, address, knownWallets, hashColor, backgroundColor, borderColor, borderWidth = 1 } = props;
  const known = address ? knownWallets?.get(address) : undefined;
  const ownColor = avatarColors[avatarHash(id, avatarColors.length)]!;
  const fill = hashColor ? ownColor : (backgroundColor ?? theme.surfaceOnElevation);
  const picture = props.image ?? known?.ic;
  const circle = { width: size, height: size, borderRadius: size / 2 };

  return (
    <View
      style={[
        styles.circle,
        circle,
        { backgroundColor: known?.ic ? theme.backgroundPrimary : fill },
        { borderWidth, borderColor: borderColor ?? ownColor },
      ]}
    >
      <View style={props.spam && styles.spam}>
        {picture ? (
          <Image source={picture} style={circle} alt="" />
        ) : (
          <Icon name="contact" size={size * 0.6} color={fill === theme.surfaceOnElevation ? ownColor : theme.white} />
        )}
      </View>
    </View>
  );
});

const styles = StyleSheet.create({
  circle: { alignItems: 'center', justifyContent: 'center', overflow: 'hidden' },
  spam: { opacity: 0.5 },
});
