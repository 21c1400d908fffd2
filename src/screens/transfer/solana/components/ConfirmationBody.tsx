import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n/t';
import { RequestShield } from '@/navigation/RequestShield';
import { RoundButton } from '@/ui/components/RoundButton';
import { ConfirmationFrame } from '@/ui/transfer/ConfirmationFrame';

/** What is to be signed, over "Confirm". The button waits while there is no `onConfirm`. */
export function ConfirmationBody({ onConfirm, children }: { onConfirm?: () => Promise<void>; children: ReactNode }) {
  return (
    <View style={styles.fill}>
      <ConfirmationFrame button={<RoundButton title={t('common.confirm')} disabled={!onConfirm} action={onConfirm} />}>
        {children}
      </ConfirmationFrame>
      {/* The half second runs from when there is something to read. */}
      {onConfirm ? <RequestShield /> : null}
    </View>
  );
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
});
