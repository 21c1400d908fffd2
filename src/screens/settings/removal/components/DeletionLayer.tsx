/*
 * Shows a card with a spinner over a dimmed screen, and under the spinner the note for the current
 * status: looking, sweeping or deleted. It holds no state, so the caller decides when it appears
 * and goes.
 */
import { StyleSheet, Text, View } from 'react-native';
import { t } from '@/i18n/t';
import { LoadingIndicator } from '@/ui/components/LoadingIndicator';
import { floating } from '@/ui/feedback/floating';
import { LoadingNote, SigningNote } from '@/ui/feedback/WaitNote';
import { centredText } from '@/ui/theme/centredText';
import { useTheme } from '@/ui/theme/ThemeProvider';
import { Typography } from '@/ui/theme/typography';
import type { DeletionStatus } from '../data/useDeletion';

/** Dims the screen while a deletion runs. It lets touches through, for the sake of the back button. */
export function DeletionLayer({ status }: { status: DeletionStatus }) {
  const theme = useTheme();
  return (
    <View style={styles.layer}>
      <View role="status" style={[styles.card, floating(theme), { backgroundColor: theme.elevation }]}>
        <LoadingIndicator simple />
        {status === 'looking' ? <LoadingNote /> : null}
        {status === 'sweeping' ? <SigningNote isSigned /> : null}
        {status === 'deleted' ? (
          <Text style={[Typography.medium17_24, styles.text, { color: theme.textPrimary }]}>
            {t('deleteAccount.complete')}
          </Text>
        ) : null}
      </View>
    </View>
  );
}

/**
 * `pointerEvents: 'none'` on the layer is what lets touches through, so whatever has to be blocked
 * beneath it must be blocked by the screen itself. `absoluteFill` spans the parent, so the layer
 * belongs beside the screen's content, not within it.
 */
const styles = StyleSheet.create({
  layer: {
    ...StyleSheet.absoluteFill,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: 'rgba(0, 0, 0, 0.2)',
    pointerEvents: 'none',
  },
  card: { maxWidth: '80%', alignItems: 'center', gap: 12, padding: 24, borderRadius: 20 },
  text: centredText,
});
