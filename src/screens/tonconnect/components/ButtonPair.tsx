/*
 * Puts two buttons of equal width side by side and passes the second one's properties on to
 * `RoundButton`.
 */
import type { ComponentProps } from 'react';
import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n/t';
import { RoundButton } from '@/ui/components/RoundButton';

type ButtonPairProps = ComponentProps<typeof RoundButton> & {
  /** "Cancel" is disabled without it. */
  onCancel?: () => void;
};

/** "Cancel", and beside it the button that the other properties describe. */
export function ButtonPair({ onCancel, ...button }: ButtonPairProps) {
  // The pair sets `style` after the spread, so a caller's own style is overridden and cannot upset
  // the halves.
  return (
    <View style={styles.row}>
      <RoundButton
        title={t('common.cancel')}
        display="secondary"
        disabled={!onCancel}
        overrideDisabledDisplay
        onPress={onCancel}
        style={styles.half}
      />
      <RoundButton {...button} style={styles.half} />
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', gap: 12 },
  half: { flex: 1 },
});
