import { useNetwork } from '@/core/network';
import { useKnownWallets } from '@/sync/parties/knownWallets';
import type { Address } from '@/ton/address';
import { Avatar } from '@/ui/avatars/Avatar';
import { useTheme } from '@/ui/theme/ThemeProvider';

interface ContactAvatarProps {
  address: Address | undefined;
  /** At the head of a screen; else in a row. */
  isLarge?: boolean;
}

/** The same picture for every form of an address. */
export function ContactAvatar({ address, isLarge }: ContactAvatarProps) {
  const theme = useTheme();
  const { isTestnet } = useNetwork();
  const knownWallets = useKnownWallets(isTestnet);
  const id = address?.toString({ testOnly: isTestnet }) ?? '';
  return (
    <Avatar
      id={id}
      address={id}
      size={isLarge ? 100 : 46}
      borderWidth={isLarge ? 2 : 0}
      borderColor={theme.surfaceOnElevation}
      hashColor
      knownWallets={knownWallets}
      theme={theme}
    />
  );
}
