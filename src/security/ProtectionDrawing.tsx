/*
 * Draws a phone with a large sign in its middle for the way the device knows its owner, and a
 * shield at its lower right. The kind of encryption picks the sign and, for 'none', the palette as
 * well; otherwise the colours follow the current theme.
 */
import Svg, { Circle, Path, Rect } from 'react-native-svg';
import { iconPaths } from '@/ui/icons/paths';
import { baseTheme } from '@/ui/theme/palettes';
import { useTheme } from '@/ui/theme/ThemeProvider';
import type { DeviceEncryption } from './deviceEncryption';

/**
 * 'none' borrows the face, and 'biometric', which does not say what is enrolled, the fingerprint.
 * A new kind in DeviceEncryption fails to compile until it has a sign here.
 */
const signs = {
  none: iconPaths.face,
  face: iconPaths.face,
  fingerprint: iconPaths.fingerprint,
  biometric: iconPaths.fingerprint,
  passcode: iconPaths.passcode,
} satisfies Record<DeviceEncryption, string>;

/** A phone that knows its owner in the device's own way. It fills its width at 0.92 to 1. */
export function ProtectionDrawing({ encryption }: { encryption: DeviceEncryption }) {
  const current = useTheme();
  // For 'none' the colours stay the same in every theme. The hook above still runs first, as hooks
  // may not depend on a condition.
  const theme = encryption === 'none' ? baseTheme : current;
  const glass = theme.style === 'dark' ? theme.surfaceOnElevation : theme.white;
  const line = { strokeLinecap: 'round', strokeLinejoin: 'round' } as const;
  // Later shapes cover earlier ones. Each sign is moved by its corner and then scaled, so its
  // point (12, 12) lands on the middle of its disc: 143 + 12 × 3 = 179 and 158 + 12 × 3 = 194 for
  // the large one, 246 + 12 × 2 = 270 and 272 + 12 × 2 = 296 for the shield. A new scale needs a
  // new translation.
  return (
    <Svg viewBox="0 0 358 389" width="100%" style={{ aspectRatio: 0.92 }} fill="none" aria-hidden>
      <Circle cx={179} cy={194} r={164} fill={theme.accent} fillOpacity={0.08} />
      <Circle cx={179} cy={194} r={122} fill={theme.accent} fillOpacity={0.1} />
      <Rect x={97} y={32} width={164} height={324} rx={34} fill={glass} stroke={theme.accent} strokeWidth={5} />
      <Rect x={157} y={48} width={44} height={10} rx={5} fill={theme.accent} fillOpacity={0.35} />
      <Rect x={141} y={84} width={76} height={12} rx={6} fill={theme.divider} />
      <Rect x={155} y={104} width={48} height={8} rx={4} fill={theme.divider} />
      <Circle cx={179} cy={194} r={54} fill={theme.accent} />
      <Path
        d={signs[encryption]}
        transform="translate(143 158) scale(3)"
        stroke={theme.white}
        strokeWidth={1.7}
        {...line}
      />
      <Rect x={119} y={276} width={120} height={20} rx={10} fill={theme.divider} />
      <Rect x={119} y={306} width={120} height={20} rx={10} fill={theme.divider} fillOpacity={0.6} />
      <Circle cx={270} cy={296} r={42} fill={glass} />
      <Circle cx={270} cy={296} r={36} fill={theme.accentGreen} />
      <Path
        d={iconPaths.shield}
        transform="translate(246 272) scale(2)"
        stroke={theme.white}
        strokeWidth={2}
        {...line}
      />
    </Svg>
  );
}
