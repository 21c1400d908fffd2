import { t } from '@/i18n/t';
import { RoundButton } from '@/ui/components/RoundButton';
import { SigningNote, type SigningNoteProps } from '@/ui/feedback/WaitNote';
import type { Reading } from '@/ui/transfer/useReading';

interface ConfirmButtonProps extends SigningNoteProps {
  title?: string;
  /** Until it is done, a button that goes on reading stands in the place of this one. */
  reading: Reading;
  isBusy: boolean;
  /** Absent while there is nothing to confirm. */
  onPress?: () => void;
}

/** Has what is shown signed, on any chain and whoever signs. */
export function ConfirmButton({ title, reading, isBusy, onPress, ...progress }: ConfirmButtonProps) {
  return (
    <>
      {isBusy ? <SigningNote {...progress} /> : null}
      {reading.isDone ? (
        <RoundButton title={title ?? t('common.confirm')} disabled={!onPress} loading={isBusy} onPress={onPress} />
      ) : (
        <RoundButton title={t('common.continue')} onPress={reading.goOn} />
      )}
    </>
  );
}
