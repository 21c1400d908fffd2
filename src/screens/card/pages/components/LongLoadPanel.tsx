/*
 * Tells the user that loading takes long, and offers a reload and support. The texts scroll while
 * the buttons stand below them, outside the scroll view, so large type or a small window doesn't
 * push them out of reach.
 */
import { ScrollView, StyleSheet, Text, useWindowDimensions, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { t } from '@/i18n/t';
import { RoundButton } from '@/ui/components/RoundButton';
import { Icon } from '@/ui/icons/Icon';
import { centredText } from '@/ui/theme/centredText';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';

export interface LongLoadActions {
  onReload: () => void;
  /**
   * A promise, as the button takes it as `action` and not as `onPress`.
   */
  onSupport: () => Promise<void>;
}

/** Fills what a skeleton leaves. Where that is too little, the skeleton gives way. */
export function LongLoadPanel({ onReload, onSupport }: LongLoadActions) {
  const theme = useTheme();
  const { bottom } = useSafeAreaInsets();
  // The icon is the first thing to go: a window 667 high shows the texts alone, one of 720 has the
  // icon too. It is worked out again when the window changes.
  const isShort = useWindowDimensions().height < 720;
  return (
    <View style={[styles.panel, { paddingBottom: bottom + 16 }]}>
      <ScrollView contentContainerStyle={styles.texts}>
        {isShort ? null : <Icon name="offline" size={84} color={theme.iconPrimary} />}
        <Text role="heading" style={[Typography.semiBold24_30, styles.text, { color: theme.textPrimary }]}>
          {t('products.nuvela.loadingLongerTitle')}
        </Text>
        <Text style={[Typography.regular17_24, styles.text, { color: theme.textSecondary }]}>
          {t('products.nuvela.loadingLonger')}
        </Text>
      </ScrollView>
      <RoundButton title={t('common.reload')} onPress={onReload} />
      <RoundButton title={t('webView.contactSupport')} display="secondary" action={onSupport} />
    </View>
  );
}

/**
 * `flexGrow` centres short texts in the free space and still lets long ones scroll. `minHeight`
 * keeps the panel at 300 or more where the parent has little to give.
 */
const styles = StyleSheet.create({
  panel: { flex: 1, minHeight: 300, paddingHorizontal: 16, gap: 16 },
  texts: { flexGrow: 1, alignItems: 'center', justifyContent: 'center', paddingTop: 16, gap: 8 },
  text: centredText,
});
