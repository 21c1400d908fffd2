/*
 * Draws a banner with two texts on the left and a heap of coin logos on the right. The card is one
 * button, and the optional close button lies over it as a sibling, so closing doesn't also open
 * what the card leads to. The logos are placed by the numbers in `heap`, whose order is the
 * drawing order too: the dollar coin comes last and so lies in front.
 */
import { Image } from 'expo-image';
import { StyleSheet, Text, View } from 'react-native';
import Animated, { FadeInUp, FadeOutDown } from 'react-native-reanimated';
import { t } from '@/i18n/t';
import { Press } from '@/ui/components/Press';
import { Icon } from '@/ui/icons/Icon';
import { chains, coins } from '@/ui/logos/coins';
import type { Theme } from '@/ui/theme/palettes';
import { Typography } from '@/ui/theme/typography';

interface ChangellyBannerProps {
  /**
   * Only the texts and the close icon take colours from it.
   */
  theme: Theme;
  onPress: () => void;
  /** With it the banner has a close button, and fades in and out. */
  onClose?: () => void;
}

/** Says that dollars can come from other chains. */
export function ChangellyBanner({ theme, onPress, onClose }: ChangellyBannerProps) {
  // The gradient behind the texts is fixed, so their colour must not follow light and dark either.
  const light = { color: theme.textUnchangeable };
  return (
    <Animated.View entering={onClose && FadeInUp} exiting={onClose && FadeOutDown} style={styles.place}>
      <Press role="button" onPress={onPress} style={styles.card}>
        <View style={styles.texts}>
          <Text style={[Typography.semiBold15_20, light]}>{t('changelly.bannerTitle')}</Text>
          <Text style={[Typography.regular15_20, styles.description, light]}>{t('changelly.bannerDescription')}</Text>
        </View>
        <View style={styles.picture}>
          {heap.map(({ source, size, ...place }) => (
            <Image
              key={place.left}
              source={source}
              alt=""
              style={[styles.coin, place, { width: size, height: size }]}
            />
          ))}
        </View>
      </Press>
      {onClose ? (
        <Press role="button" label={t('common.close')} onPress={onClose} hitSlop={10} style={styles.close}>
          <Icon name="close" color={theme.iconUnchangeable} />
        </Press>
      ) : null}
    </Animated.View>
  );
}

/** The dollar, with the chains that it may come from behind it. */
const heap = [
  { source: chains.tron, size: 30, left: 2, top: 52 },
  { source: chains.solana, size: 32, left: 14, top: 14 },
  { source: chains.ethereum, size: 30, left: 52, top: 2 },
  { source: chains.polygon, size: 28, left: 84, top: 28 },
  { source: coins.usdc, size: 64, left: 33, top: 40 },
];

/**
 * The picture stands on the card's lower edge and is 96 high. The dollar coin starts at 40 and is
 * 64 high, so it ends at 104, and the card's hidden overflow cuts off the last 8. The coins'
 * radius of 32 is half the largest size; a bigger coin would need more to stay round. Their `left`
 * is also the React key, so no two may share one.
 */
const styles = StyleSheet.create({
  place: { marginTop: 16 },
  card: {
    flexDirection: 'row',
    minHeight: 106,
    borderRadius: 20,
    overflow: 'hidden',
    backgroundImage: 'linear-gradient(to right, #3A3F4A, #6B7482)',
  },
  texts: { flex: 1, justifyContent: 'center', gap: 2, paddingLeft: 20, paddingVertical: 8 },
  description: { opacity: 0.8 },
  picture: { alignSelf: 'flex-end', width: 120, height: 96 },
  coin: { position: 'absolute', borderRadius: 32 },
  close: { position: 'absolute', top: 10, right: 10 },
});
