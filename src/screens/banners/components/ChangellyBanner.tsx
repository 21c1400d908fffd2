/*
 * Fills a StripBanner with fixed words, colours and a small collage of coin logos. Taps and
 * closing are left to the caller.
 */
import { Image } from 'expo-image';
import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n/t';
import { chains, coins } from '@/ui/logos/coins';
import { StripBanner, type StripBannerProps } from './StripBanner';

/** Says that dollars can come from other chains. */
export function ChangellyBanner({ onPress, onClose }: Pick<StripBannerProps, 'onPress' | 'onClose'>) {
  // The heap is painted in its own order, so the dollar must stay last to lie on top. `left`
  // doubles as the key and has to differ between coins.
  return (
    <StripBanner
      title={t('changelly.bannerTitle')}
      description={t('changelly.bannerDescription')}
      colours={['#3A3F4A', '#6B7482']}
      picture={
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
      }
      onPress={onPress}
      onClose={onClose}
    />
  );
}

/** The dollar, with the chains that it may come from behind it. */
const heap = [
  { source: chains.tron, size: 30, left: 2, top: 52 },
  { source: chains.solana, size: 32, left: 14, top: 14 },
  { source: chains.ethereum, size: 30, left: 52, top: 2 },
  { source: chains.polygon, size: 28, left: 86, top: 34 },
  { source: coins.usdc, size: 64, left: 33, top: 40 },
];

/**
 * A radius of 32 is half the largest coin, which makes the smaller ones round too. The dollar ends
 * at 40 + 64 = 104, 8 below the box, so the box mustn't clip.
 */
const styles = StyleSheet.create({
  picture: { width: 120, height: 96 },
  coin: { position: 'absolute', borderRadius: 32 },
});
