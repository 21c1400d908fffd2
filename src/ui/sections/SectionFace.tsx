/*
 * Fills an asset row with a section's picture and title, a line that offers to show more, and
 * whatever the caller puts at the end. It keeps no state and hands on no press handler, so whoever
 * draws it has to make it pressable.
 */
import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { t } from '@/i18n/t';
import type { Picture } from '@/platform/picture';
import { AssetRow } from '../assets/AssetRow';
import { WImage } from '../components/WImage';
import type { Theme } from '../theme/palettes';
import { Typography } from '../theme/typography';

interface SectionFaceProps {
  theme: Theme;
  picture: Picture;
  title: string;
  /** At the right. */
  end?: ReactNode;
}

/** The card that stands for a folded section. */
export function SectionFace({ theme, picture, title, end }: SectionFaceProps) {
  // Only the dark theme gives the card a shadow; otherwise the style is `false`, which React
  // Native ignores.
  return (
    <View style={theme.style === 'dark' && styles.raised}>
      <AssetRow
        theme={theme}
        icon={<WImage requireSource={picture} width={46} height={46} borderRadius={23} />}
        name={title}
        subtitle={
          <Text numberOfLines={1} style={[Typography.regular15_20, { color: theme.textSecondary }]}>
            {t('common.showMore')}
          </Text>
        }
        end={end}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  raised: { boxShadow: '0 2px 4px rgba(0, 0, 0, 0.15)' },
});
