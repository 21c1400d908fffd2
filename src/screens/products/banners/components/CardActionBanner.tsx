/*
 * Draws a promotional card with a title and subtitle beside a picture, above a band that names the
 * action. The card is a single button, band included, and the close button is its sibling rather
 * than its child, so that closing doesn't also count as a press on the card. One flag, gradient,
 * switches the background, the text colours and the band together, which keeps the text readable
 * on either.
 */
import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { Press } from '@/ui/components/Press';
import { Drawing } from '@/ui/drawings/Scene';
import type { SceneData } from '@/ui/drawings/scenes';
import { Icon } from '@/ui/icons/Icon';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';
import { BannerClose } from './BannerClose';
import { cardServiceGradient, filledWith } from './gradient';
import { pictures } from './pictures';

interface CardActionBannerProps {
  /** A text, or texts of several sizes. */
  title: ReactNode;
  /**
   * Cut off after three lines, the title after two.
   */
  subtitle: string;
  action: string;
  /**
   * Without it pictures.cardAction is drawn.
   */
  picture?: SceneData;
  /** In the card service's colours. */
  gradient?: boolean;
  onPress: () => void;
  /** Only with `gradient`. */
  onClose?: () => void;
}

/** A card whose action is spelled out in a band along its lower edge. */
export function CardActionBanner(props: CardActionBannerProps) {
  const { title, subtitle, action, picture = pictures.cardAction, gradient, onPress, onClose } = props;
  const theme = useTheme();
  // The gradient is not taken from the theme, so neither may the text on it change with light and
  // dark.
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
              {title}
            </Text>
            <Text numberOfLines={3} style={[Typography.regular15_20, styles.subtitle, text]}>
              {subtitle}
            </Text>
          </View>
          <View style={onClose && styles.belowClose}>
            <Drawing scene={picture} size={92} />
          </View>
        </View>
        <View style={[styles.band, gradient ? frost[theme.style] : { borderTopWidth: 1, borderColor: theme.divider }]}>
          <Text style={[Typography.semiBold15_20, styles.texts, { color: actionColor }]}>{action}</Text>
          <Icon name="chevronRight" size={16} color={actionColor} />
        </View>
      </Press>
      {onClose ? <BannerClose onPress={onClose} /> : null}
    </View>
  );
}

/** A tint alone: to blur a smooth gradient changes nothing but its corners. */
const frost = StyleSheet.create({
  light: { backgroundColor: 'rgba(255, 255, 255, 0.14)' },
  dark: { backgroundColor: 'rgba(0, 0, 0, 0.2)' },
});

/**
 * The card's hidden overflow clips the band to the rounded corners. `texts` serves the action's
 * label too, where its flex pushes the chevron to the right edge. `belowClose` moves the picture
 * down to make room for the close button, and its negative margin takes part of that height back.
 */
const styles = StyleSheet.create({
  card: { borderRadius: 20, overflow: 'hidden' },
  top: { flexDirection: 'row', alignItems: 'center', gap: 8, padding: 16, paddingLeft: 20 },
  texts: { flex: 1, gap: 4 },
  subtitle: { opacity: 0.8 },
  belowClose: { marginTop: 14, marginBottom: -8 },
  band: { flexDirection: 'row', alignItems: 'center', gap: 8, paddingHorizontal: 20, paddingVertical: 14 },
});
