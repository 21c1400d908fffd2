import { StyleSheet, View } from 'react-native';
import Animated from 'react-native-reanimated';
import type { Theme } from '@/ui/theme/palettes';

interface CardBackgroundProps {
  /** Whether home shows the chain wallet, not its cards. */
  isWallet: boolean;
  theme: Theme;
}

/** The colour at the upper edge of the card. */
export const cardTopColor = (isWallet: boolean, theme: Theme) =>
  isWallet ? theme.backgroundUnchangeable : theme.cornflowerBlue;

/** Fills the card, and the header's copy of it, with the colours of the mode. */
export function CardBackground({ isWallet, theme }: CardBackgroundProps) {
  const bottom = theme.backgroundUnchangeable;
  return (
    <View style={[StyleSheet.absoluteFill, { backgroundColor: bottom }]}>
      <Animated.View
        style={[
          StyleSheet.absoluteFill,
          fading,
          { backgroundImage: `linear-gradient(${cardTopColor(false, theme)}, ${bottom})`, opacity: isWallet ? 0 : 1 },
        ]}
      />
    </View>
  );
}

const fading = { transitionProperty: 'opacity', transitionDuration: 300 } as const;
