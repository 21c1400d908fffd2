/*
 * Shows a picture in a clipped box of fixed size. The link is resolved first, then `pictureOf`
 * picks what to load: the link, else the packed picture, else the app's placeholder. A failed load
 * is kept in state, and the render it causes goes through the same choice without the link.
 */
import { Image, type ImageProps } from 'expo-image';
import { memo, useState } from 'react';
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import type { Picture } from '@/platform/picture';
import appPlaceholder from '../../../assets/appPlaceholder.png';
import { useTheme } from '../theme/ThemeProvider';
import { isBlurhash } from './isBlurhash';
import { resolveLink } from './resolveLink';

interface WImageProps {
  /** A link, also to IPFS. */
  src?: string | null;
  blurhash?: string | null;
  /** Ships with the app; shown when there is no usable link. */
  requireSource?: Picture;
  width: number;
  height: number;
  borderRadius?: number;
  style?: StyleProp<ViewStyle>;
  /**
   * Leaves out only the app's placeholder while a link loads. A valid blurhash still shows, and so
   * does the placeholder when there is nothing else.
   */
  disablePlaceholder?: boolean;
}

/** A picture of a token, an app or a pool. Silent: the name stands beside it. */
export const WImage = memo(function WImage(props: WImageProps) {
  const { src, blurhash, requireSource, width, height, borderRadius, style, disablePlaceholder = false } = props;
  const theme = useTheme();
  // Holds the link that failed, not a flag, so a new `src` is tried at once with nothing to reset.
  const [broken, setBroken] = useState<string | null>();
  const link = src && src !== broken ? resolveLink(src) : undefined;

  return (
    <View style={[styles.box, { width, height, borderRadius, backgroundColor: theme.surfaceOnBg }, style]} aria-hidden>
      <Image
        {...pictureOf(link, blurhash, requireSource, disablePlaceholder)}
        onError={() => setBroken(src)}
        alt=""
        contentFit="cover"
        placeholderContentFit="cover"
        style={{ width, height }}
      />
    </View>
  );
});

function pictureOf(
  link: string | undefined,
  blurhash: string | null | undefined,
  packed: Picture | undefined,
  isBare: boolean,
): ImageProps {
  // A malformed blurhash is passed over here, and the link loads as if it had none.
  if (link && blurhash && isBlurhash(blurhash))
    return { source: link, placeholder: { blurhash }, transition: dissolve };
  if (link && isBare) return { source: link };
  if (link) return { source: link, placeholder: appPlaceholder, transition: dissolve };
  if (packed) return { source: packed, transition: dissolve };
  return { source: appPlaceholder };
}

const dissolve = { duration: 150, effect: 'cross-dissolve', timing: 'ease-in-out' } as const;

const styles = StyleSheet.create({
  box: { overflow: 'hidden' },
});
