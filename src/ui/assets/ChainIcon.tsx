import { WImage } from '../components/WImage';
import { chains } from '../logos/coins';
import { useTheme } from '../theme/ThemeProvider';

interface ChainIconProps {
  /** As the exchange calls it. Nothing is drawn for a chain that the app doesn't know. */
  blockchain: string;
  size?: number;
}

export function ChainIcon({ blockchain, size = 46 }: ChainIconProps) {
  const theme = useTheme();
  if (!Object.hasOwn(chains, blockchain)) return null;
  return (
    <WImage
      requireSource={chains[blockchain as keyof typeof chains]}
      width={size}
      height={size}
      borderRadius={size / 2}
      style={{ borderWidth: 1, borderColor: theme.divider }}
    />
  );
}
