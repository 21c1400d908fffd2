import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { t } from '@/i18n/t';
import { isIos } from '@/platform/os';
import { RoundButton } from '@/ui/components/RoundButton';
import { ConnectionNote } from '@/ui/feedback/WaitNote';

interface FooterProps {
  isEditing: boolean;
  /** Ends the editing. Absent while what was entered won't do. */
  onNext?: () => void;
  continueDisabled: boolean;
  continueLoading?: boolean;
  doSend: () => Promise<void>;
}

export function SimpleTransferFooter({ isEditing, onNext, continueDisabled, continueLoading, doSend }: FooterProps) {
  const { bottom } = useSafeAreaInsets();
  return (
    // A sheet on iOS keeps its lower edge free by itself.
    <View style={[styles.footer, { paddingBottom: isIos ? 0 : bottom + 16 }]}>
      {!isEditing && continueLoading ? <ConnectionNote /> : null}
      {isEditing ? (
        <RoundButton title={t('common.save')} disabled={!onNext} onPress={onNext} />
      ) : (
        <RoundButton
          title={t('common.continue')}
          disabled={continueDisabled}
          loading={continueLoading}
          action={doSend}
        />
      )}
    </View>
  );
}

const styles = StyleSheet.create({ footer: { padding: 16, gap: 12 } });
