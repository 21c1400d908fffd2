import { useEffect, useEffectEvent, useState } from 'react';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useReboot } from '@/core/lifecycle/reboot';
import { errorText } from '@/core/log';
import { sanitizeErrorData } from '@/core/sanitizeErrorData';
import { t } from '@/i18n/t';
import { dropAnswers, dropAnswersOnce } from '@/sync/cache/dropAnswers';
import { RoundButton } from '../components/RoundButton';
import { centredText } from '../theme/centredText';
import { useTheme } from '../theme/ThemeProvider';
import { Typography } from '../theme/typography';

interface FailureProps {
  error: unknown;
  /** Absent where there is no way back. The first such failure then starts the app anew by itself. */
  onBack?: () => void;
}

/**
 * Fills the place of a screen, or of the app, that couldn't be drawn. Trying again is a reboot: a screen that is drawn
 * anew has forgotten what it did, and might pay twice.
 */
export function Failure({ error, onBack }: FailureProps) {
  const theme = useTheme();
  const { top, bottom } = useSafeAreaInsets();
  const reboot = useReboot();
  const [isShown, setShown] = useState(false);

  const begin = useEffectEvent(() => {
    if (!onBack && dropAnswersOnce()) reboot();
    else setShown(true);
  });
  useEffect(() => begin(), []);

  const tryAgain = () => {
    dropAnswers();
    reboot();
  };
  const look = { backgroundColor: theme.backgroundPrimary, paddingTop: top, paddingBottom: bottom + 16 };
  return (
    <View style={[styles.screen, look]}>
      {isShown ? (
        <>
          <ScrollView contentContainerStyle={styles.middle}>
            <Text role="heading" style={[Typography.semiBold32_38, styles.text, { color: theme.textPrimary }]}>
              {t('common.somethingWentWrong')}
            </Text>
            <Text style={[Typography.regular17_24, styles.text, { color: theme.textSecondary }]}>
              {t('errors.unknown')}
            </Text>
            <Text
              selectable
              numberOfLines={6}
              style={[Typography.regular15_20, styles.text, { color: theme.textSecondary }]}
            >
              {sanitizeErrorData(errorText(error))}
            </Text>
          </ScrollView>
          {onBack ? <RoundButton title={t('common.back')} onPress={onBack} /> : null}
          <RoundButton
            title={t('security.passcodeSettings.tryAgain')}
            display={onBack ? 'secondary' : 'default'}
            onPress={tryAgain}
          />
        </>
      ) : null}
    </View>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1, paddingHorizontal: 16, gap: 16 },
  middle: { flexGrow: 1, justifyContent: 'center', gap: 12 },
  text: centredText,
});
