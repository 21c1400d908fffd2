/*
 * Fades a layer in and out over a page by an opacity transition. `isShown` drives the fade, and
 * `wasShown` trails it by `fadeOut`, so the children stay mounted until the layer can't be seen.
 */
import { type ReactNode, useEffect, useState } from 'react';
import { StyleSheet } from 'react-native';
import Animated from 'react-native-reanimated';
import { after } from '@/core/calls/after';
import { outOfReach } from '@/ui/components/outOfReach';
import { useTheme } from '@/ui/theme/ThemeProvider';

interface CoverProps {
  isShown: boolean;
  /** In milliseconds. */
  fadeIn: number;
  fadeOut: number;
  /**
   * Without it touches go through to the page even while the cover is shown. A cover that is
   * fading out takes none either way.
   */
  takesTouches?: boolean;
  children: ReactNode;
}

/** Lies over a page. Once it has faded its children go, and their motions with them. */
export function Cover({ isShown, fadeIn, fadeOut, takesTouches, children }: CoverProps) {
  const theme = useTheme();
  const [wasShown, setWasShown] = useState(isShown);
  // What `after` returns serves as the effect's cleanup when the cover is shown again or
  // unmounted.
  useEffect(() => (isShown ? setWasShown(true) : after(fadeOut, () => setWasShown(false))), [isShown, fadeOut]);
  return (
    <Animated.View
      {...outOfReach(!isShown)}
      style={{
        ...StyleSheet.absoluteFill,
        backgroundColor: theme.backgroundPrimary,
        pointerEvents: isShown && takesTouches ? 'auto' : 'none',
        opacity: isShown ? 1 : 0,
        transitionProperty: 'opacity',
        transitionDuration: isShown ? fadeIn : fadeOut,
        transitionTimingFunction: 'ease-in-out',
      }}
    >
      {isShown || wasShown ? children : null}
    </Animated.View>
  );
}
