/*
 * Draws a service's logo in a circle and lays a verified badge over its edge. The outer box is
 * exactly `size` wide and high, and the circle inside it cuts off the logo. The badge is a sibling
 * of that circle, not its child, because the clipping would otherwise cut it too. `ServicePicture`
 * picks the logo by type, while `badgeGeometry` and `resolveAvatarIc` place and choose the badge.
 */
import { Image } from 'expo-image';
import { memo } from 'react';
import { logos } from '@/core/money/logos';
import type { ForcedAvatarType } from '@/sync/parties/forcedAvatar';
import { PerfView } from '../components/PerfView';
import { ChangellyLogo, IcProxyCashSmall } from '../logos/drawings';
import { useTheme } from '../theme/ThemeProvider';
import { circle, clipped } from './circle';
import { type AvatarBadgeProps, badgeGeometry, resolveAvatarIc } from './resolveAvatarIc';

interface ForcedAvatarProps {
  type: ForcedAvatarType;
  size: number;
  /** For a service that isn't proven: whoever draws one has to ask. */
  hideVerifIcon: boolean;
  /**
   * `isOwn` in here turns the badge into the wallet mark, since `resolveAvatarIc` tests it before
   * `verified`.
   */
  icProps?: AvatarBadgeProps;
  borderColor?: string;
  borderWidth?: number;
}

/** The picture of a known service. */
export const ForcedAvatar = memo(function ForcedAvatar(props: ForcedAvatarProps) {
  const { type, size, hideVerifIcon, icProps, borderColor, borderWidth } = props;
  const theme = useTheme();
  return (
    <PerfView style={{ width: size, height: size }} aria-hidden>
      <PerfView style={[clipped, circle(size), { borderColor, borderWidth }]}>
        <ServicePicture type={type} size={size} />
      </PerfView>
      {hideVerifIcon ? null : resolveAvatarIc({ verified: true, icProps, ...badgeGeometry(size, icProps) }, theme)}
    </PerfView>
  );
});

function ServicePicture({ type, size }: { type: ForcedAvatarType; size: number }) {
  const theme = useTheme();
  const disc = [clipped, circle(size), { backgroundColor: theme.surfaceOnBg }];
  switch (type) {
    case 'dedust':
      return <Image source={logos.Img_Dedust} style={circle(size)} alt="" />;
    case 'nuvela':
      return <Image source={logos.Img_NuvelaAccounts} style={circle(size)} alt="" />;
    case 'cashback':
      return <Image source={logos.Img_Cashback} style={circle(size)} alt="" />;
    // At size 40 the drawing is 38 wide, so 1 of the disc shows on each side.
    case 'postcash':
      return (
        <PerfView style={disc}>
          <IcProxyCashSmall width={size * 0.95} height={size * 0.95} />
        </PerfView>
      );
    // Larger than its disc on purpose of the clipping: at size 40 the logo is 48 wide and loses 4
    // on each side.
    case 'changelly':
      return (
        <PerfView style={disc}>
          <ChangellyLogo width={size * 1.2} height={size * 1.2} />
        </PerfView>
      );
    // Only the logo is left out here; the circle's border and the badge are still drawn.
    default:
      return null;
  }
}
