import { Image } from 'expo-image';
import { memo } from 'react';
import type { KnownWallet } from '@/sync/knownWallets';

interface KnownAvatarProps {
  size: number;
  wallet: KnownWallet;
}

export const KnownAvatar = memo(function KnownAvatar({ size, wallet }: KnownAvatarProps) {
  return <Image source={wallet.ic} style={{ width: size, height: size, borderRadius: size / 2 }} alt="" />;
});
