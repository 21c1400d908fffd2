import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { Press } from '@/ui/components/Press';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';
import { BannerClose } from './BannerClose';
import { filledWith, type Gradient } from './gradient';

export interface StripBannerProps {
  title: string;
  description: string;
  /** Dark enough for white text. */
  colours: Gradient;
  /** About 120 by 96. It stands on the lower edge, with the close button over its upper right corner. */
  picture: ReactNode;
  onPress: () => void;
  onClose?: () => void;
}

/** The frame of every coloured banner. It has no margins, and grows with a long text. */
export function StripBanner({ title, description, colours, picture, onPress, onClose }: StripBannerProps) {
  const light = { color: useTheme().textUnchangeable };
  return (
    <View role="group" aria-label={title}>
      <Press role="button" onPress={onPress} style={[styles.card, filledWith(colours)]}>
        <View style={styles.texts}>
          <Text style={[Typography.semiBold15_20, light]}>{title}</Text>
          <Text style={[Typography.regular15_20, styles.description, light]}>{description}</Text>
        </View>
        <View style={styles.picture}>{picture}</View>
      </Press>
      {onClose ? <BannerClose onPress={onClose} /> : null}
    </View>
  );
}

const styles = StyleSheet.create({
  card: { flexDirection: 'row', minHeight: 106, borderRadius: 20, overflow: 'hidden' },
  texts: { flex: 1, justifyContent: 'center', gap: 2, paddingLeft: 20, paddingVertical: 12 },
  description: { opacity: 0.8 },
  picture: { alignSelf: 'flex-end' },
});
