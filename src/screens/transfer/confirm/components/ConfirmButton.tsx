import { t } from '@/i18n/t';
import { RoundButton } from '@/ui/components/RoundButton';
import { SigningNote, type SigningNoteProps } from '@/ui/feedback/WaitNote';
import type { Reading } from '@/ui/transfer/useReading';

interface ConfirmButtonProps extends SigningNoteProps {
  title?: string;
  reading: Reading;
  isBusy: boolean;
  /** Absent while there is nothing to confirm. */
  onPress?: () => void;
}

/** Has what is shown signed, on any chain and whoever signs. */
export function ConfirmButton({ title, reading, isBusy, onPress, ...progress }: ConfirmButtonProps) {
  const button = { title: title ?? t('common.confirm'), disabled: !onPress, loading: isBusy, onPress };
  return (
    <>
      {isBusy ? <SigningNote {...progress} /> : null}
      <RoundButton {...reading.buttonAfter(button)} />
    </>
  );
}
