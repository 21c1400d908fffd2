/*
 * Draws a fixed picture in the theme's colours: a tilted sheet behind a straight one, two columns
 * of eight dotted bars, and a lock on a disc. Later elements cover earlier ones, so the lock has
 * to come last.
 */
import Svg, { Circle, G, Path, Rect } from 'react-native-svg';
import { iconPaths } from '../icons/paths';
import { useTheme } from '../theme/ThemeProvider';

/**
 * Bar lengths by row. A length may not occur twice in a column, since it makes the React key. The
 * longest bar at the right ends at 190 + 16 + 62 = 268, inside the sheet's edge at 288.
 */
const wordsIn = [
  { left: 92, widths: [54, 40, 62, 46, 58, 38, 50, 60] },
  { left: 190, widths: [44, 60, 38, 54, 48, 62, 42, 52] },
];

/** Secret words on paper, under lock: stands where a backup is asked for. It fills its width at 0.92 to 1. */
export function BackupBanner() {
  const theme = useTheme();
  const paper = theme.style === 'dark' ? theme.surfaceOnElevation : theme.white;
  // Scaled by 2 and moved, the point 12 12 of the lock's path lands at 282 295, about the middle
  // of its disc.
  return (
    <Svg viewBox="0 0 358 389" width="100%" style={{ aspectRatio: 0.92 }} fill="none" aria-hidden>
      <Circle cx={179} cy={194} r={164} fill={theme.accent} fillOpacity={0.08} />
      <Circle cx={179} cy={194} r={122} fill={theme.accent} fillOpacity={0.1} />
      <G transform="rotate(-5 179 194)">
        <Rect x={74} y={52} width={210} height={272} rx={24} fill={theme.accent} fillOpacity={0.35} />
      </G>
      <Rect x={70} y={48} width={218} height={276} rx={24} fill={paper} stroke={theme.divider} strokeWidth={1.5} />
      <Rect x={92} y={72} width={88} height={12} rx={6} fill={theme.accent} />
      {wordsIn.map(({ left, widths }) =>
        widths.map((width, row) => (
          <G key={`${left}-${width}`}>
            <Circle cx={left + 4} cy={112 + row * 25} r={4} fill={theme.accent} fillOpacity={0.5} />
            <Rect x={left + 16} y={107 + row * 25} width={width} height={10} rx={5} fill={theme.divider} />
          </G>
        )),
      )}
      <Circle cx={282} cy={296} r={46} fill={theme.elevation} />
      <Circle cx={282} cy={296} r={40} fill={theme.accentGreen} />
      <Path
        d={iconPaths.lock}
        transform="translate(258 271) scale(2)"
        stroke={theme.white}
        strokeWidth={2}
        strokeLinecap="round"
        strokeLinejoin="round"
      />
    </Svg>
  );
}
