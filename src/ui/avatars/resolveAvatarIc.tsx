/*
 * Works out where an avatar's badge goes and which badge it is. A caller first gets size, outline
 * and position from `badgeGeometry`, then passes them on to `resolveAvatarIc` together with what
 * is known of the address. The result is positioned absolutely, so it has to stand inside the
 * avatar's own box.
 */
import type { ReactElement } from 'react';
import type { ViewStyle } from 'react-native';
import { PerfView } from '../components/PerfView';
import { Icon } from '../icons/Icon';
import { VerifiedIcon } from '../icons/VerifiedIcon';
import type { Theme } from '../theme/palettes';

export interface AvatarBadgeProps {
  isOwn?: boolean;
  backgroundColor?: string;
  size?: number;
  borderWidth?: number;
  /** The bottom right corner when absent. */
  position?: 'top' | 'left' | 'right' | 'bottom';
}

interface Badge {
  markContact?: boolean;
  verified?: boolean;
  /**
   * Holds back the verified mark alone; the own and contact marks still show.
   */
  dontShowVerified?: boolean;
  icProps?: AvatarBadgeProps;
  isSpam?: boolean;
  /** An entry was found among the known wallets. */
  known?: boolean;
  icPosition: ViewStyle;
  icSize: number;
  icOutline: number;
}

/** Size, outline and place of the badge on an avatar. */
export function badgeGeometry(avatarSize: number, icProps: AvatarBadgeProps = {}) {
  // An avatar of 40 gets a badge of floor(17.2) = 17.
  const icSize = icProps.size ?? Math.floor(avatarSize * 0.43);
  // A width of 0 also falls back to the computed one, whereas a `size` of 0 is kept. For a badge
  // of 17 the outline is max(2, round(0.51)) = 2.
  const icOutline = icProps.borderWidth || Math.max(2, Math.round(icSize * 0.03));
  // Lets about half of the badge stick out: 17 with an outline of 2 gives -7.5.
  const beyond = -(icSize - icOutline) / 2;
  const middle = (avatarSize - icSize) / 2;
  const places: Record<NonNullable<AvatarBadgeProps['position']>, ViewStyle> = {
    left: { bottom: -icOutline, left: -icOutline },
    right: { bottom: -icOutline, right: -icOutline },
    top: { top: beyond, left: middle },
    bottom: { bottom: beyond, left: middle },
  };
  return { icSize, icOutline, icPosition: icProps.position ? places[icProps.position] : { bottom: -2, right: -2 } };
}

/** Tells whose address it is: the user's own, a contact's or a verified one. */
export function resolveAvatarIc(badge: Badge, theme: Theme): ReactElement | null {
  const { markContact, verified, dontShowVerified, icProps, isSpam, known, icPosition, icSize, icOutline } = badge;
  const box: ViewStyle = {
    position: 'absolute',
    width: icSize,
    height: icSize,
    borderRadius: icSize / 2,
    alignItems: 'center',
    justifyContent: 'center',
    overflow: 'hidden',
    backgroundColor: icProps?.backgroundColor ?? theme.surfaceOnElevation,
    ...icPosition,
  };

  // The order of these tests is the order of precedence: spam hides even the user's own mark, and
  // a contact who is also verified shows as a contact.
  if (isSpam) return null;
  if (icProps?.isOwn) {
    return (
      <PerfView style={[box, { borderRadius: Math.round(icSize / 4) }]}>
        <Icon name="wallet" size={icSize} color={theme.iconPrimary} />
      </PerfView>
    );
  }
  if (markContact) {
    // The outline is taken off both sides of the icon, so a badge of 17 holds an icon of 13.
    return (
      <PerfView style={box}>
        <Icon name="contact" size={icSize - 2 * icOutline} color={theme.iconPrimary} />
      </PerfView>
    );
  }
  if ((known || verified) && !dontShowVerified) {
    return (
      <PerfView style={box}>
        <VerifiedIcon size={icSize} />
      </PerfView>
    );
  }
  return null;
}
