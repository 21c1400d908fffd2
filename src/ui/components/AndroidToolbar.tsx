/*
 * Draws the top row of a screen, with a back button and a title, on Android and the web; on iOS it
 * draws nothing. The button appears if the caller brings its own `onBack` or if there is a screen
 * to go back to, and the caller's handler takes precedence over `goBack`.
 */
import { memo } from 'react';
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { t } from '@/i18n/t';
import { isIos, isWeb } from '@/platform/os';
import { Icon } from '../icons/Icon';
import { useTheme } from '../theme/ThemeProvider';
import { PerfText } from './PerfText';
import { Press } from './Press';
import { useCanGoBack } from './useCanGoBack';
import { useGoBack } from './useGoBack';

interface AndroidToolbarProps {
  /**
   * An absent or empty title leaves out the heading. A long one shrinks to 70% at the least and is
   * then cut to one line.
   */
  pageTitle?: string;
  /** Goes back one screen when absent. */
  onBack?: () => void;
  /**
   * Colours the arrow only, not the title.
   */
  accentColor?: string;
  style?: StyleProp<ViewStyle>;
}

export const AndroidToolbar = memo(function AndroidToolbar(props: AndroidToolbarProps) {
  const { pageTitle, onBack, accentColor, style } = props;
  const theme = useTheme();
  const goBack = useGoBack();
  const canGoBack = useCanGoBack();
  if (isIos) return null;

  return (
    <View style={[styles.row, style]}>
      {onBack || canGoBack ? (
        <Press
          role="button"
          label={t('common.back')}
          onPress={onBack ?? goBack}
          android_ripple={{ color: theme.surfaceOnElevation, borderless: true, radius: 24 }}
          pressedStyle={isWeb ? undefined : null}
          style={styles.back}
        >
          <Icon name="arrowBack" size={28} color={accentColor ?? theme.accent} />
        </Press>
      ) : null}
      {pageTitle ? (
        <PerfText
          role="heading"
          numberOfLines={1}
          adjustsFontSizeToFit
          minimumFontScale={0.7}
          style={[styles.title, { color: theme.textPrimary }]}
        >
          {pageTitle}
        </PerfText>
      ) : null}
    </View>
  );
});

/**
 * The title starts at 16 + 28 + 32 = 76 with a back button, and at 16 without one. Its line height
 * equals the row's height, so a change to one calls for the other.
 */
const styles = StyleSheet.create({
  row: { width: '100%', height: 56, flexDirection: 'row', alignItems: 'center', paddingHorizontal: 16 },
  back: { width: 28, height: 28, marginRight: 32 },
  title: {
    flexShrink: 1,
    fontSize: 22,
    fontWeight: '700',
    lineHeight: 56,
    includeFontPadding: false,
    textAlignVertical: 'center',
  },
});
