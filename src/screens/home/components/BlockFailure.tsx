/*
 * Shows a failed block as a card with a retry button, and may first retry by itself: on mount it
 * asks dropAnswersOnce, and a true answer starts the block again without a tap.
 */
import { useEffect, useEffectEvent } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { t } from '@/i18n/t';
import { dropAnswersOnce } from '@/sync/cache/dropAnswers';
import { RoundButton } from '@/ui/components/RoundButton';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';

/** Keeps the place of a block that couldn't be drawn: a gap would read as "you have none of these". */
export function BlockFailure({ retry }: { retry: () => void }) {
  const theme = useTheme();
  // An effect event, so the effect below can run on mount alone and still call the current retry.
  // A false answer leaves the card standing until the button is pressed.
  const begin = useEffectEvent(() => {
    if (dropAnswersOnce()) retry();
  });
  useEffect(() => begin(), []);
  return (
    <View style={[styles.card, { backgroundColor: theme.surfaceOnBg }]}>
      <Text style={[Typography.regular15_20, styles.text, { color: theme.textSecondary }]}>
        {t('common.somethingWentWrong')}
      </Text>
      <RoundButton title={t('security.passcodeSettings.tryAgain')} size="normal" display="text" onPress={retry} />
    </View>
  );
}

const styles = StyleSheet.create({
  card: { flexDirection: 'row', alignItems: 'center', marginHorizontal: 16, padding: 20, borderRadius: 20 },
  text: { flex: 1 },
});
