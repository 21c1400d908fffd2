import { useIsFocused } from '@react-navigation/native';
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n/t';
import { RoundButton } from '@/ui/components/RoundButton';
import { TapShield } from '@/ui/components/TapShield';
import { ConfirmationFrame } from '../../../transfer/confirm/components/ConfirmationFrame';

/** What is to be signed, over "Confirm". The button waits while there is no `onConfirm`. */
export function ConfirmationBody({ onConfirm, children }: { onConfirm?: () => Promise<void>; children: ReactNode }) {
  const isFocused = useIsFocused();
  return (
    <View style={styles.fill}>
      <ConfirmationFrame button={<RoundButton title={t('common.confirm')} disabled={!onConfirm} action={onConfirm} />}>
        {children}
      </ConfirmationFrame>
      {/* The half second runs from when there is something to read. A page may put one request beneath another. */}
      {onConfirm && isFocused ? <TapShield ms={500} /> : null}
    </View>
  );
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
});
