/*
 * Draws an hourglass in the theme's accent colours at the square `size` asked for, hidden from
 * screen readers.
 */
import Svg, { Path } from 'react-native-svg';
import { useTheme } from '../theme/ThemeProvider';

/** Stands for waiting on a whole screen. */
export function SandClock({ size }: { size: number }) {
  const theme = useTheme();
  // The paths use a grid of 140 units, so strokes scale too: at `size` 70 the outline of 4 is 2
  // wide.
  return (
    <Svg width={size} height={size} viewBox="0 0 140 140" fill="none" aria-hidden>
      <Path
        d="M56 48h28c-2 8-10 13-14 19c-4-6-12-11-14-19zM54 106c1-9 9-13 16-16c7 3 15 7 16 16z"
        fill={theme.accentDisabled}
      />
      <Path d="M70 66v26" stroke={theme.accentDisabled} strokeWidth={3} strokeLinecap="round" />
      <Path
        d="M44 30h52M44 110h52M50 30v12c0 14 17 18 17 28s-17 14-17 28v12M90 30v12c0 14-17 18-17 28s17 14 17 28v12"
        stroke={theme.accent}
        strokeWidth={4}
        strokeLinecap="round"
        strokeLinejoin="round"
      />
    </Svg>
  );
}
