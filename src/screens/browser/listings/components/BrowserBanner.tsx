/*
 * Draws one carousel card as a pressable link: a picture if there is one, a dark fade under the
 * texts, and an icon beside title and description. The parent owns the scroll offset and passes it
 * as a shared value, from which the card works out its own scale without being rendered again. A
 * press hands the listing back through `onOpen`, marked as coming from a banner. Picture, fade,
 * icon and texts are each left out when the listing lacks them.
 */
import { Image } from 'expo-image';
import { memo, useId } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import Animated, { interpolate, type SharedValue, useAnimatedStyle } from 'react-native-reanimated';
import Svg, { Defs, LinearGradient, Rect, Stop } from 'react-native-svg';
import { domainOf } from '@/core/links/domains';
import { Press } from '@/ui/components/Press';
import { resolveLink } from '@/ui/components/resolveLink';
import { WImage } from '@/ui/components/WImage';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';
import type { BrowserListing } from '../data/listings';
import type { OpenListing } from '../data/useOpenListing';
import { snappingItem } from './snapping';

interface BrowserBannerProps {
  banner: BrowserListing;
  /**
   * Place in the carousel from 0, which with `width` gives the offset at which this card is in the
   * middle.
   */
  index: number;
  /**
   * Also the distance between neighbouring cards, as nothing separates them; the height is half of
   * it.
   */
  width: number;
  /** The carousel's offset. */
  pan: SharedValue<number>;
  onOpen: OpenListing;
}

/** One card, which shrinks as it leaves the middle. */
export const BrowserBanner = memo(function BrowserBanner({ banner, index, width, pan, onOpen }: BrowserBannerProps) {
  const { textUnchangeable: color, accent } = useTheme();
  const { title, description, icon_url, image_url } = banner;
  // A missing or empty address stays falsy, so no image is drawn and the accent colour shows.
  const picture = image_url && resolveLink(image_url);
  // The input is the distance from the middle in cards. With a width of 340 and an offset of 170,
  // card 0 is at 0.5 and scales to 0.95, while card 2 is at -1.5 and is clamped to 0.9.
  const scaled = useAnimatedStyle(
    () => ({ transform: [{ scale: interpolate(pan.get() / width - index, [-1, 0, 1], [0.9, 1, 0.9], 'clamp') }] }),
    [pan, width, index],
  );
  // The texts name the link where there are any. A card with a picture alone needs the domain as
  // its label, because the image has an empty `alt`.
  return (
    // A browser snaps to a box as it is scaled, so the outer one keeps its size.
    <View style={snappingItem}>
      <Animated.View style={scaled}>
        <Press
          role="link"
          label={title || description ? undefined : domainOf(banner.product_url)}
          onPress={() => onOpen(banner, 'banner')}
          // Without its picture the card is plain, and its light text can still be read.
          style={[styles.card, { width, height: width / 2, backgroundColor: accent }]}
          pressedStyle={styles.pressed}
        >
          {picture ? (
            <Image source={picture} loading="eager" transition={150} alt="" style={StyleSheet.absoluteFill} />
          ) : null}
          {title || description ? <Shade /> : null}
          <View style={styles.overlay}>
            {icon_url ? <WImage src={icon_url} width={54} height={54} borderRadius={10} /> : null}
            <View style={styles.texts}>
              {title ? (
                <Text numberOfLines={1} style={[Typography.semiBold20_28, { color }]}>
                  {title}
                </Text>
              ) : null}
              {description ? (
                <Text numberOfLines={2} style={[Typography.regular13_18, styles.description, { color }]}>
                  {description}
                </Text>
              ) : null}
            </View>
          </View>
        </Press>
      </Animated.View>
    </View>
  );
});

function Shade() {
  // On the web, ids count for the whole page, so every card needs its own for `fill` to find the
  // right gradient. The gradient runs from the bottom, half black, to the top, fully clear.
  const id = useId();
  return (
    <Svg width="100%" height={112} style={styles.shade} aria-hidden>
      <Defs>
        <LinearGradient id={id} x1="0" y1="1" x2="0" y2="0">
          <Stop offset={0} stopColor="black" stopOpacity={0.5} />
          <Stop offset={1} stopColor="black" stopOpacity={0} />
        </LinearGradient>
      </Defs>
      <Rect width="100%" height="100%" fill={`url(#${id})`} />
    </Svg>
  );
}

/**
 * `overflow` clips picture and fade to the round corners, and `flex: 1` gives the texts the width
 * that the icon leaves.
 */
const styles = StyleSheet.create({
  card: { borderRadius: 20, overflow: 'hidden', outlineOffset: -3 },
  pressed: { opacity: 0.8 },
  shade: { position: 'absolute', left: 0, bottom: 0 },
  overlay: {
    position: 'absolute',
    left: 12,
    right: 12,
    bottom: 12,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
  },
  texts: { flex: 1 },
  description: { opacity: 0.9 },
});
