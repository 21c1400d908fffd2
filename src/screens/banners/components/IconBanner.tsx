/*
 * Draws a compact offer as one pressable row: a picture, two texts and a sign of what a tap does.
 * `noAction` switches both ends together, from an icon in a circle with a chip to a drawing with a
 * chevron. The whole row takes the tap in both forms.
 */
import { StyleSheet, Text, View } from 'react-native';
import { Press } from '@/ui/components/Press';
import { Drawing } from '@/ui/drawings/Scene';
import { Icon } from '@/ui/icons/Icon';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';
import { type BannerContent, bannerTexts } from '../data/bannerTexts';
import { ActionChip } from './ActionChip';
import { pictures } from './pictures';

interface IconBannerProps {
  /**
   * The row can still be pressed; just the action's text is dropped.
   */
  content: BannerContent;
  /** A chevron in place of the chip. */
  noAction?: boolean;
  onPress: () => void;
}

/** An offer in the size of a row. */
export function IconBanner({ content, noAction, onPress }: IconBannerProps) {
  const theme = useTheme();
  // `action` is read in both forms but shown only in the chip, which draws nothing when it is
  // empty.
  const { title, subtitle, action } = bannerTexts(content);
  return (
    <Press role="button" onPress={onPress} style={[styles.card, { backgroundColor: theme.surfaceOnBg }]}>
      {noAction ? (
        <Drawing scene={pictures.cardIcon} size={46} />
      ) : (
        <View style={[styles.circle, { backgroundColor: theme.accent }]}>
          <Icon name="card" color={theme.iconUnchangeable} />
        </View>
      )}
      <View style={styles.texts}>
        <Text numberOfLines={2} style={[Typography.semiBold17_24, { color: theme.textPrimary }]}>
          {title}
        </Text>
        <Text numberOfLines={3} style={[Typography.regular15_20, { color: theme.textSecondary }]}>
          {subtitle}
        </Text>
      </View>
      <View style={styles.end}>
        {noAction ? (
          <Icon name="chevronRight" size={16} color={theme.iconPrimary} />
        ) : (
          <ActionChip text={action} color={theme.textUnchangeable} backgroundColor={theme.accent} />
        )}
      </View>
    </Press>
  );
}

/**
 * The circle is as wide as the drawing it alternates with, 46, so the texts start at the same
 * place in both forms. Its radius of 23 is half of that. The end is held to 36% so that a long
 * action wraps and leaves room for the texts.
 */
const styles = StyleSheet.create({
  card: { flexDirection: 'row', alignItems: 'center', gap: 12, padding: 20, borderRadius: 20 },
  circle: { width: 46, height: 46, borderRadius: 23, alignItems: 'center', justifyContent: 'center' },
  texts: { flex: 1 },
  end: { maxWidth: '36%' },
});
