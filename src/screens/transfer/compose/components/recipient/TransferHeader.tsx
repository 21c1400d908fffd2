/*
 * Draws a small chip with the avatar and the shortened address of the recipient. It has no
 * visibility flag: the fades run as the caller mounts and unmounts it. The avatar is plain, so it
 * carries no contact or own wallet mark at this size.
 */
import { StyleSheet, Text } from 'react-native';
import Animated, { FadeInDown, FadeOutDown } from 'react-native-reanimated';
import type { Address } from '@/ton/address';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';
import { shortTarget } from '../../data/addressInput';
import { RecipientAvatar } from './RecipientAvatar';

/** The recipient, of either chain, in place of the title while the recipient's own section is out of sight. */
export function TransferHeader({ target, sender }: { target: string; sender: Address }) {
  const theme = useTheme();
  return (
    <Animated.View entering={FadeInDown} exiting={FadeOutDown} style={[styles.chip, { backgroundColor: theme.border }]}>
      <RecipientAvatar target={target} sender={sender} size={24} isPlain />
      <Text numberOfLines={1} style={[Typography.medium17_24, { color: theme.textPrimary }]}>
        {shortTarget(target)}
      </Text>
    </Animated.View>
  );
}

/**
 * `paddingRight` overrides `padding` on the text's side, which keeps the last characters off the
 * rounded end.
 */
const styles = StyleSheet.create({
  chip: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 6,
    maxWidth: '70%',
    padding: 6,
    paddingRight: 12,
    borderRadius: 100,
  },
});
