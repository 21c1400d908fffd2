/*
 * Shows a short notice with a heading, a description and one button. On iOS it is a rounded sheet
 * over the lower half of the screen; elsewhere it is a full page with a header and a picture. The
 * button, the header's close and a press on the backdrop all lead to the same goBack.
 */
import { Pressable, ScrollView, StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { t } from '@/i18n/t';
import { systemFragment } from '@/navigation/fragment';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { isIos } from '@/platform/os';
import { RoundButton } from '@/ui/components/RoundButton';
import { ScreenHeader } from '@/ui/components/ScreenHeader';
import { Scene } from '@/ui/drawings/Scene';
import { centredText } from '@/ui/theme/centredText';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';

/** Tells the user what became of their secret words when they took a picture of them. */
export const ScreenCaptureFragment = systemFragment(ScreenCaptureScreen);

function ScreenCaptureScreen() {
  const theme = useTheme();
  const { top, bottom } = useSafeAreaInsets();
  const { goBack } = useTypedNavigation();
  // The backdrop comes first so that it lies beneath the rest. On iOS the empty upper half lets
  // touches through to it, which is what closes the sheet on a press above it. It is kept from
  // screen readers and the tab order, since the button below does the same for them.
  return (
    <View style={styles.screen}>
      <Pressable aria-hidden tabIndex={-1} onPress={goBack} style={StyleSheet.absoluteFill} />
      {isIos ? (
        <View style={styles.half} pointerEvents="none" />
      ) : (
        <ScreenHeader onClosePressed={goBack} style={{ paddingTop: top }} />
      )}
      <View
        style={[
          styles.sheet,
          { paddingBottom: bottom + 16, backgroundColor: isIos ? theme.elevation : theme.backgroundPrimary },
        ]}
      >
        <ScrollView bounces={false} contentContainerStyle={styles.words}>
          {isIos ? null : (
            <View style={styles.picture}>
              <Scene name="camera" size={220} />
            </View>
          )}
          <Text role="heading" style={[Typography.semiBold32_38, styles.text, { color: theme.textPrimary }]}>
            {t('screenCapture.title')}
          </Text>
          <Text style={[Typography.regular17_24, styles.text, { color: theme.textSecondary }]}>
            {t('screenCapture.description')}
          </Text>
        </ScrollView>
        <RoundButton title={t('screenCapture.action')} onPress={goBack} />
      </View>
    </View>
  );
}

/**
 * On iOS half and sheet both have flex 1 and so share the height equally; elsewhere the sheet
 * takes what the header leaves. In words, flexGrow lets short text sit in the middle while long
 * text can still grow past the view and scroll.
 */
const styles = StyleSheet.create({
  screen: { flex: 1 },
  half: { flex: 1 },
  sheet: {
    flex: 1,
    padding: 16,
    borderTopLeftRadius: isIos ? 20 : 0,
    borderTopRightRadius: isIos ? 20 : 0,
  },
  words: { flexGrow: 1, justifyContent: 'center', gap: 12 },
  picture: { alignItems: 'center', marginBottom: 12 },
  text: centredText,
});
