/*
 * Draws a disc with a picture in it and, over it, either a spam label or what the badge rules
 * yield. `Avatar` looks the address up among the known wallets once and uses the result for
 * background, picture and badge. Label and badge are siblings of the clipped disc, not its
 * children, so the circle doesn't cut them. `AvatarPicture` goes through the possible sources in a
 * fixed order and returns the first that applies.
 */
import { Image } from 'expo-image';
import { memo } from 'react';
import type { ForcedAvatarType } from '@/sync/parties/forcedAvatar';
import type { KnownWallet, KnownWallets } from '@/sync/parties/knownWallets';
import hardwareWallet from '../../../assets/devices/hardwareWallet.webp';
import { PerfView } from '../components/PerfView';
import { SpamLabel } from '../logos/SpamLabel';
import type { Theme } from '../theme/palettes';
import { avatarColor } from './avatarColors';
import { avatarHash } from './avatarHash';
import { avatarImages } from './avatarImages';
import { circle, clipped } from './circle';
import { ForcedAvatar } from './ForcedAvatar';
import { KnownAvatar } from './KnownAvatar';
import { type AvatarBadgeProps, badgeGeometry, resolveAvatarIc } from './resolveAvatarIc';

export interface AvatarProps {
  /** Decides on picture and colour where nothing else does. */
  id: string;
  size: number;
  theme: Theme;
  /** In friendly form, looked up in `knownWallets`. */
  address?: string;
  knownWallets?: KnownWallets;
  /** Index of the picture that the user chose. */
  hash?: number | null;
  /**
   * Fills the disc with the colour derived from `id`, ahead of `backgroundColor`.
   */
  hashColor?: boolean;
  backgroundColor?: string;
  borderColor?: string;
  borderWidth?: number;
  icProps?: AvatarBadgeProps;
  markContact?: boolean;
  verified?: boolean;
  dontShowVerified?: boolean;
  /**
   * Fades the picture. The usual badge stays unless `showSpamBadge` is set too.
   */
  spam?: boolean;
  showSpamBadge?: boolean;
  /** Address of a picture that stands in place of all others. */
  image?: string;
  isLedger?: boolean;
  forcedAvatar?: ForcedAvatarType;
}

/** The round picture of an address. Silent: the name stands beside it. */
export const Avatar = memo(function Avatar(props: AvatarProps) {
  const { id, size, theme, address, knownWallets, hashColor, backgroundColor, borderColor, borderWidth = 1 } = props;
  const { icProps, markContact, verified, dontShowVerified, spam, showSpamBadge } = props;
  // Undefined without an address, without a map, or if the address isn't in it.
  const known = address ? knownWallets?.get(address) : undefined;
  const ownColor = avatarColor(id);
  // A known wallet with an `ic` gets the primary background instead, whatever is worked out here.
  const fill = hashColor ? ownColor : (backgroundColor ?? theme.surfaceOnElevation);

  return (
    <PerfView style={{ width: size, height: size }} aria-hidden>
      <PerfView
        style={[
          clipped,
          circle(size),
          { backgroundColor: known?.ic ? theme.backgroundPrimary : fill },
          { borderWidth, borderColor: borderColor ?? ownColor },
        ]}
      >
        <PerfView style={spam && faded}>
          <AvatarPicture {...props} known={known} />
        </PerfView>
      </PerfView>
      {spam && showSpamBadge ? (
        <PerfView style={spamLabel}>
          <SpamLabel />
        </PerfView>
      ) : (
        resolveAvatarIc(
          { markContact, verified, dontShowVerified, icProps, known: !!known, ...badgeGeometry(size, icProps) },
          theme,
        )
      )}
    </PerfView>
  );
});

/**
 * The order of the checks is the precedence: forced avatar, `image`, Ledger, known wallet, and
 * last the numbered picture.
 */
function AvatarPicture({
  id,
  size,
  hash,
  image,
  isLedger,
  forcedAvatar,
  known,
}: AvatarProps & { known?: KnownWallet }) {
  // `??` keeps a chosen index of 0, which `||` would take for no choice. An index outside the list
  // leaves `picture` undefined, and a known wallet is then drawn by `KnownAvatar` even without an
  // `ic`.
  const picture = avatarImages[hash ?? avatarHash(id, avatarImages.length)];

  if (forcedAvatar) return <ForcedAvatar type={forcedAvatar} size={size} hideVerifIcon />;
  if (image) return <Image source={image} style={circle(size)} alt="" />;
  if (isLedger) {
    return (
      <Image source={hardwareWallet} contentFit="contain" style={{ width: size * 0.7, height: size * 0.7 }} alt="" />
    );
  }
  if (known && (known.ic || !picture)) return <KnownAvatar size={size} wallet={known} />;
  // The circle cuts off the outer 4 units.
  return <Image source={picture} style={circle(size + 8)} alt="" />;
}

/**
 * Goes on the view inside the disc, so border and label keep their full strength.
 */
const faded = { opacity: 0.5 };
// The label brings a margin of 10 on its left.
const spamLabel = { position: 'absolute', bottom: 0, left: -5, right: 5, alignItems: 'center' } as const;
