/*
 * Draws a banner from a card service record and decides where its tap leads. The background is the
 * service's picture if there is a link to one, or else built-in art chosen by id and theme. That
 * choice also settles the colours of the title and chip. A tap is reported first and then opens
 * support, the given page or the card's creation.
 */
import { Image } from 'expo-image';
import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { useNetwork } from '@/core/network';
import { t } from '@/i18n/t';
import { useSupport } from '@/navigation/support/useSupport';
import { addressKey } from '@/sync/cache/addressKey';
import type { DataDrivenBanner } from '@/sync/card/useIsNuvelaInvited';
import type { Address } from '@/ton/address';
import { Press } from '@/ui/components/Press';
import { resolveLink } from '@/ui/components/resolveLink';
import { Drawing } from '@/ui/drawings/Scene';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';
import { bannerTexts } from '../data/bannerTexts';
import { type BannerScreen, useBannerEvents } from '../data/useBannerEvents';
import { useOpenOffer } from '../data/useOpenOffer';
import { ActionChip } from './ActionChip';
import { cardServiceGradient, filledWith } from './gradient';
import { artOf } from './pictures';

interface NuvelaDataDrivenBannerProps {
  banner: DataDrivenBanner;
  address: Address;
  screen: BannerScreen;
}

/** Of the service's pictures, and of the built-in ones. */
const ASPECT_RATIO = 367 / 120;
/**
 * The title has one of these and the chip is filled with it; the chip's text has the other.
 */
const [INK, PAPER] = ['#1c1c1e', '#ffffff'];

/** A banner whose words, picture and page all come from the card service. */
export function NuvelaDataDrivenBanner({ banner, address, screen }: NuvelaDataDrivenBannerProps) {
  const { id, content, imageUrl, path } = banner;
  const theme = useTheme();
  const trackTap = useBannerEvents({ id, wallet: addressKey(address, useNetwork()), screen });
  const openOffer = useOpenOffer(address);
  const { onSupportWithMessage } = useSupport();
  // Zero until the first layout, so the card starts at the height of its content. After that a
  // width of 367 asks for at least 120, and a longer title can still make it taller.
  const [width, setWidth] = useState(0);

  // Any path that begins with '/support' opens a support chat with a prepared message. Other paths
  // go to useOpenOffer with an empty query, and a missing or empty path starts a new card.
  const open = () => {
    trackTap();
    if (path?.startsWith('/support')) {
      onSupportWithMessage({ message: t('products.nuvela.physicalCard.supportMessage') });
    } else openOffer(path ? { type: 'path', path, query: {} } : { type: 'create' });
  };

  const { title, action } = bannerTexts(content);
  // Stays falsy when imageUrl is missing or empty, which brings in the built-in art.
  const picture = imageUrl && resolveLink(imageUrl);
  const art = picture ? null : artOf(id, theme.style === 'light');
  // Light art gets a dark title and a chip with light text. Anything else, the service's own
  // pictures included, gets the reverse, whatever the theme.
  const [front, back] = art?.isLight ? [INK, PAPER] : [PAPER, INK];
  return (
    <Press
      role="button"
      onPress={open}
      onLayout={({ nativeEvent }) => setWidth(nativeEvent.layout.width)}
      // The title can be read while a picture loads, or if it never does.
      style={[styles.card, filledWith(art?.colours ?? cardServiceGradient), { minHeight: width / ASPECT_RATIO }]}
    >
      <View style={styles.picture}>
        {art ? (
          <Drawing scene={art.scene} />
        ) : (
          <Image source={picture} alt="" contentPosition="right" style={StyleSheet.absoluteFill} />
        )}
      </View>
      <View style={styles.content}>
        <Text numberOfLines={3} style={[Typography.semiBold17_24, { color: front }]}>
          {title}
        </Text>
        <ActionChip text={action} color={back} backgroundColor={front} />
      </View>
    </Press>
  );
}

/**
 * The picture is out of the flow and adds no height. The content grows to fill the card's minimum
 * height, which pushes the title to the top and the chip to the bottom; its 65% limit keeps the
 * right side free for the picture.
 */
const styles = StyleSheet.create({
  card: { borderRadius: 20, overflow: 'hidden' },
  picture: { ...StyleSheet.absoluteFill, justifyContent: 'center' },
  content: {
    flexGrow: 1,
    maxWidth: '65%',
    justifyContent: 'space-between',
    gap: 8,
    paddingLeft: 20,
    paddingVertical: 14,
  },
});
