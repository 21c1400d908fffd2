/*
 * Draws a large banner: texts and a picture above, an action with a chevron below, all inside one
 * pressable card. Each text comes from the given component or else from bannerTexts, and the
 * picture falls back to a built-in drawing. The close component is a sibling drawn after the card,
 * so it lies on top and its taps aren't the card's.
 */
import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { Press } from '@/ui/components/Press';
import { Drawing } from '@/ui/drawings/Scene';
import { Icon } from '@/ui/icons/Icon';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';
import { type BannerContent, bannerTexts } from '../data/bannerTexts';
import { cardServiceGradient, filledWith } from './gradient';
import { pictures } from './pictures';

interface CardActionBannerProps {
  /**
   * May be left out when the components below supply the words; a text with neither source stays
   * empty.
   */
  content?: BannerContent;
  /** These stand in place of the content's texts, in their style, and of the usual picture. */
  titleComponent?: ReactNode;
  subtitleComponent?: ReactNode;
  /**
   * Put inside a Text, so plain words given here take on the band's font and colour.
   */
  actionComponent?: ReactNode;
  imageComponent?: ReactNode;
  /** Lies over the card. */
  closeComponent?: ReactNode;
  /** In the card service's colours. */
  gradient?: boolean;
  onPress: () => void;
}

/**
 * Applies to the usual drawing only. An imageComponent brings its own size.
 */
export const PICTURE_SIZE = 92;

/** A card whose action is spelled out in a band along its lower edge. */
export function CardActionBanner(props: CardActionBannerProps) {
  const { content, titleComponent, subtitleComponent, actionComponent, imageComponent, closeComponent } = props;
  const { gradient, onPress } = props;
  const theme = useTheme();
  // Undefined without content, hence the optional reads below. They use `??`, so a component that
  // is null falls back to the content, while an empty string replaces it.
  const texts = content && bannerTexts(content);
  // On the gradient the colours come from the theme's unchangeable text, since that background
  // doesn't follow the surface colour.
  const text = { color: gradient ? theme.textUnchangeable : theme.textPrimary };
  const actionColor = gradient ? theme.textUnchangeable : theme.accent;
  return (
    <View>
      <Press
        role="button"
        onPress={onPress}
        style={[styles.card, gradient ? filledWith(cardServiceGradient) : { backgroundColor: theme.surfaceOnBg }]}
      >
        <View style={styles.top}>
          <View style={styles.texts}>
            <Text numberOfLines={2} style={[Typography.semiBold20_28, text]}>
              {titleComponent ?? texts?.title}
            </Text>
            <Text numberOfLines={3} style={[Typography.regular15_20, styles.subtitle, text]}>
              {subtitleComponent ?? texts?.subtitle}
            </Text>
          </View>
          <View style={closeComponent ? styles.belowClose : undefined}>
            {imageComponent ?? <Drawing scene={pictures.cardAction} size={PICTURE_SIZE} />}
          </View>
        </View>
        <View style={[styles.band, gradient ? frost[theme.style] : { borderTopWidth: 1, borderColor: theme.divider }]}>
          <Text style={[Typography.semiBold15_20, styles.texts, { color: actionColor }]}>
            {actionComponent ?? texts?.action}
          </Text>
          <Icon name="chevronRight" size={16} color={actionColor} />
        </View>
      </Press>
      {closeComponent}
    </View>
  );
}

/** A tint alone: to blur a smooth gradient changes nothing but its corners. */
const frost = StyleSheet.create({
  light: { backgroundColor: 'rgba(255, 255, 255, 0.14)' },
  dark: { backgroundColor: 'rgba(0, 0, 0, 0.2)' },
});

/**
 * Clipping keeps the band's square lower corners inside the card's rounded ones. With a close
 * button the picture moves down by 14, but the negative margin takes 8 back, so the row needs only
 * 6 more.
 */
const styles = StyleSheet.create({
  card: { borderRadius: 20, overflow: 'hidden' },
  top: { flexDirection: 'row', alignItems: 'center', gap: 8, padding: 16, paddingLeft: 20 },
  texts: { flex: 1, gap: 4 },
  subtitle: { opacity: 0.8 },
  belowClose: { marginTop: 14, marginBottom: -8 },
  band: { flexDirection: 'row', alignItems: 'center', gap: 8, paddingHorizontal: 20, paddingVertical: 14 },
});
