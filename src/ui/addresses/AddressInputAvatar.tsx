/*
 * Draws a plain contact icon and lays an avatar over it once there is something to show. A forced
 * avatar comes first, then one made from the address; with neither, the icon alone remains. The
 * component keeps no state, and is drawn anew when a prop changes by shallow comparison.
 */
import { memo } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, { FadeIn, FadeOut } from 'react-native-reanimated';
import type { ForcedAvatarChoice } from '@/sync/parties/forcedAvatar';
import type { KnownWallets } from '@/sync/parties/knownWallets';
import { Avatar } from '../avatars/Avatar';
import { ForcedAvatar } from '../avatars/ForcedAvatar';
import { Icon } from '../icons/Icon';
import type { Theme } from '../theme/palettes';

interface AddressInputAvatarProps {
  /**
   * Side of the square box. At 40 the icon measures 36 and an avatar the full 40, so the avatar's
   * edge lies outside the icon's.
   */
  size: number;
  theme: Theme;
  /** The address as it was typed or chosen so far. */
  friendly?: string;
  isOwn?: boolean;
  markContact?: boolean;
  /** Index of the picture that the user chose. */
  hash?: number | null;
  isLedger?: boolean;
  avatarColor?: string;
  knownWallets?: KnownWallets;
  /**
   * Wins over `friendly`. The picture index, colour, contact mark and spam flag are then not used.
   * Its verification icon is hidden unless the choice is proven or the address is the user's own.
   */
  forceAvatar?: ForcedAvatarChoice;
  /**
   * Without it, the avatar fades as it appears and goes. Going from one filled address to another
   * keeps the same animated view, so typing on doesn't start the fade again.
   */
  disableFade?: boolean;
  isSpam?: boolean;
}

/** Stands beside an address field and shows whose address it holds. */
export const AddressInputAvatar = memo(function AddressInputAvatar(props: AddressInputAvatarProps) {
  const { size, theme, friendly, isOwn, markContact, hash, isLedger, avatarColor, knownWallets } = props;
  const { forceAvatar, disableFade, isSpam } = props;
  return (
    <View style={[styles.box, { width: size, height: size }]}>
      {/* Small enough to be hidden by what lies over it. */}
      <View style={[StyleSheet.absoluteFill, styles.box]}>
        <Icon name="contact" size={size * 0.9} color={theme.iconPrimary} />
      </View>
      {forceAvatar ? (
        <ForcedAvatar
          type={forceAvatar.type}
          size={size}
          hideVerifIcon={!forceAvatar.proven && !isOwn}
          icProps={{ isOwn }}
        />
      ) : friendly ? (
        <Animated.View entering={disableFade ? undefined : FadeIn} exiting={disableFade ? undefined : FadeOut}>
          <Avatar
            id={friendly}
            address={friendly}
            size={size}
            theme={theme}
            hash={hash}
            knownWallets={knownWallets}
            backgroundColor={avatarColor}
            markContact={markContact}
            icProps={{ isOwn }}
            borderWidth={0}
            isLedger={isLedger}
            spam={isSpam}
            showSpamBadge
          />
        </Animated.View>
      ) : null}
    </View>
  );
});

/**
 * Shared by the outer box and the icon's layer, so a change here moves both.
 */
const styles = StyleSheet.create({ box: { alignItems: 'center', justifyContent: 'center' } });
