/*
 * Draws the button at the bottom of the transfer screen, which has two roles. During editing it
 * saves through onNext and is disabled while that is absent; otherwise it continues by running
 * doSend.
 */
import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n/t';
import { isIos } from '@/platform/os';
import { RoundButton } from '@/ui/components/RoundButton';
import { useAction } from '@/ui/components/useAction';
import { LoadingNote } from '@/ui/feedback/WaitNote';

interface FooterProps {
  isEditing: boolean;
  /** Ends the editing. Absent while what was entered won't do. */
  onNext?: () => void;
  continueDisabled: boolean;
  continueLoading?: boolean;
  doSend: () => Promise<void>;
}

export function SimpleTransferFooter({ isEditing, onNext, continueDisabled, continueLoading, doSend }: FooterProps) {
  const [isSending, run] = useAction();
  // Busy either because the caller says so or because doSend, started here through run, hasn't
  // finished. Both show the loading state and the note, but not during editing.
  const isBusy = continueLoading || isSending;
  return (
    <View style={styles.footer}>
      {!isEditing && isBusy ? <LoadingNote /> : null}
      {isEditing ? (
        <RoundButton title={t('common.save')} disabled={!onNext} onPress={onNext} />
      ) : (
        <RoundButton
          title={t('common.continue')}
          disabled={continueDisabled}
          loading={isBusy}
          onPress={() => run(doSend)}
        />
      )}
    </View>
  );
}

const styles = StyleSheet.create({ footer: { padding: 16, paddingBottom: isIos ? 0 : 16, gap: 12 } });
