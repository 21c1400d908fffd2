/*
 * Puts a header with the date and time above the cards it is given, and hands `ConfirmationFrame`
 * the button that repeats the transfer. It knows nothing of what the cards hold, so previews of
 * different chains can share it.
 */
import type { ReactNode } from 'react';
import { t } from '@/i18n/t';
import { useTypedNavigation } from '@/navigation/typedNavigation';
import { useIsLedgerRoute } from '@/navigation/useIsLedgerRoute';
import { RoundButton } from '@/ui/components/RoundButton';
import { SheetHeader } from '@/ui/components/SheetHeader';
import { formatDate, formatTime } from '@/ui/format/date';
import { Typography } from '@/ui/theme/typography';
import { ConfirmationFrame } from '@/ui/transfer/ConfirmationFrame';
import { mayRepeat, type SendAgainParams, sendAgain } from '../../data/sendAgain';

interface PreviewFrameProps {
  /** Unix seconds. */
  time: number;
  /** Null draws no button. */
  again: SendAgainParams | null;
  children: ReactNode;
}

/** The cards of one transfer, between its date and "Send again". */
export function PreviewFrame({ time, again, children }: PreviewFrameProps) {
  const navigation = useTypedNavigation();
  const isLedger = useIsLedgerRoute();
  const date = `${formatDate(time, 'preview')} • ${formatTime(time)}`;
  // What `mayRepeat` refuses leaves no element here, so the frame gets no button. The check has to
  // come first, since `sendAgain` is handed the same `again` when the button is pressed.
  const button = mayRepeat(again) && (
    <RoundButton title={t('txPreview.sendAgain')} onPress={() => sendAgain(navigation, again, isLedger)} />
  );
  // Only the first letter is raised: a date that starts with a lower-case month or weekday would
  // look wrong as a title.
  return (
    <>
      <SheetHeader
        title={date.charAt(0).toUpperCase() + date.slice(1)}
        titleStyle={[Typography.regular15_20, { maxWidth: '76%' }]}
        onClosePressed={navigation.goBack}
      />
      <ConfirmationFrame button={button}>{children}</ConfirmationFrame>
    </>
  );
}
