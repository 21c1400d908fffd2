/*
 * Shows a known wallet's picture cut to a circle, with an empty `alt` because it is mere
 * decoration.
 */
import { Image } from 'expo-image';
import { memo } from 'react';
import type { KnownWallet } from '@/sync/parties/knownWallets';
import { circle } from './circle';

interface KnownAvatarProps {
  size: number;
  wallet: KnownWallet;
}

export const KnownAvatar = memo(function KnownAvatar({ size, wallet }: KnownAvatarProps) {
  return <Image source={wallet.ic} style={circle(size)} alt="" />;
});
