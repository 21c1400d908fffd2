/*
 * Shows a title, an optional message and one button, all taken from the navigation parameters. On
 * iOS it is a card at the bottom of an otherwise unpainted screen; elsewhere it fills the screen
 * and has a header to close it. The button goes back first and then runs the caller's callback, if
 * there is one.
 */
import { StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { t } from '@/i18n/t';
import { fragment, useParams } from '@/navigation/fragment';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { isIos } from '@/platform/os';
import { RoundButton } from '@/ui/components/RoundButton';
import { ScreenHeader } from '@/ui/components/ScreenHeader';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';

/** One thing to say, and one button. */
export const AlertFragment = fragment(AlertScreen);

function AlertScreen() {
  const theme = useTheme();
  const { top, bottom } = useSafeAreaInsets();
  const { goBack } = useTypedNavigation();
  const { title, message, buttonTitle, callback } = useParams<'Alert'>();

  // Only the button leads here. The header's close calls `goBack` alone, so the callback doesn't
  // run then.
  const answer = () => {
    goBack();
    // It acts on the screen below.
    if (callback) setTimeout(callback, 10);
  };
  // The bottom inset counts twice in the padding: 34 gives 34 + 34 + 16 = 84, and without an inset
  // it is 32 + 0 + 16 = 48. The title's margin grows from 12 to 36 when there is no message, which
  // keeps the same gap below the text.
  return (
    <View style={[styles.screen, isIos ? null : { backgroundColor: theme.backgroundPrimary, paddingTop: top }]}>
      {isIos ? <View style={styles.space} /> : <ScreenHeader onClosePressed={goBack} />}
      <View
        style={[
          styles.content,
          isIos ? [styles.card, { backgroundColor: theme.elevation }] : styles.space,
          { paddingBottom: (bottom || 32) + bottom + 16 },
        ]}
      >
        <Text
          role="heading"
          style={[Typography.semiBold32_38, { marginBottom: message ? 12 : 36, color: theme.textPrimary }]}
        >
          {title}
        </Text>
        {message ? (
          <Text style={[Typography.regular17_24, styles.message, { color: theme.textSecondary }]}>{message}</Text>
        ) : null}
        {isIos ? null : <View style={styles.space} />}
        <RoundButton title={buttonTitle || t('common.ok')} onPress={answer} style={styles.button} />
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1 },
  space: { flex: 1 },
  content: { paddingHorizontal: 16 },
  card: { paddingTop: 16, borderTopLeftRadius: 20, borderTopRightRadius: 20 },
  message: { marginBottom: 36 },
  button: { marginBottom: 16 },
});
